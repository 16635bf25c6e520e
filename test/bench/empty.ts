/** The baseline: two nearly empty screens, built with the same libraries as the app. */
import Vant, { Button } from 'vant'
import 'vant/lib/index.css'
import { createApp, h, ref } from 'vue'

const title = ref('empty')
function open() {
  history.pushState({}, '', '#open')
  title.value = 'open'
}
addEventListener('popstate', () => (title.value = 'empty'))
createApp(() => h('div', { class: 'screen', key: title.value }, [h('h1', title.value), h(Button, { onClick: open })]))
  .use(Vant)
  .mount('#app')
