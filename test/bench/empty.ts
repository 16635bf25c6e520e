/** A page of the same kit that does next to nothing: no app can be faster. */
import Vant, { Button } from 'vant'
import 'vant/lib/index.css'
import { createApp, h, ref } from 'vue'

const title = ref('empty')
createApp(() =>
  h('div', { class: 'screen' }, [h('h1', title.value), h(Button, { onClick: () => (title.value = 'open') })]),
)
  .use(Vant)
  .mount('#app')
