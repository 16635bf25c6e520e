import { App as Phone } from '@capacitor/app'
import { Keyboard } from '@capacitor/keyboard'
import { SplashScreen } from '@capacitor/splash-screen'
import Vant, { Locale, setToastDefaultOptions } from 'vant'
import 'vant/lib/index.css'
import { createApp } from 'vue'
import { isAndroid, isNative } from '@/platform/device'
import { start } from '@/shell/history'
import { leaveNumber } from '@/shell/keyboard'
import { loadScreen } from '@/shell/ScreenStack'
import { back, relaunch, stack, top } from '@/shell/stack'
import '@/shell/theme/index.css'
import { read } from '@/store/storage'
import { tell } from '@/utils/ask'
import { forgetOldVersion } from '@/utils/update'
import App from './App.vue'
import { parts } from './components'

if (isAndroid) forgetOldVersion()
start(isAndroid ? () => void Phone.exitApp() : undefined)
if (!read('zqSysUserInfo') && !top.value.path.startsWith('/pages/login/')) relaunch('/pages/login/loginIndex')
// The order on the picking screens is forgotten with the app: the picker finds it on the list.
const ofPickedOrder = /\/(taskSorteList|chooseGoodsList|carGoodsList|successPickTask)$/
if (stack.value.some(({ path }) => path.startsWith('/pages/pickeProcess/') && ofPickedOrder.test(path)))
  relaunch('/pages/pickeProcess/pickeTaskList')
if (top.value.path.endsWith('/differenceGoods')) back() // the review below knows them

Locale.add({ 'zh-CN': { confirm: '确定' } })
setToastDefaultOptions('success', { className: 'brief' })
// A message that comes again stays as long again: a toast only counts anew when something about it has changed.
setToastDefaultOptions('text', {
  get duration() {
    return 2000 + Math.random()
  },
})
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

if (isNative) void Keyboard.addListener('keyboardDidHide', leaveNumber)
// The keyboard takes its room from the screen: the field in use stays in sight.
addEventListener('resize', () =>
  document.activeElement?.closest('input, textarea')?.scrollIntoView({ block: 'nearest' }),
)

const app = createApp(App).use(Vant)
for (const [name, part] of Object.entries(parts)) app.component(name, part)
app.config.errorHandler = tell
addEventListener('unhandledrejection', (event) => {
  event.preventDefault()
  tell(event.reason)
})

// The launch picture stays until the first screen stands.
loadScreen(top.value.path).finally(() => {
  app.mount('#app')
  void SplashScreen.hide()
})
