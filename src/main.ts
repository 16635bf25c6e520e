import { App as NativeApp } from '@capacitor/app'
import { Keyboard } from '@capacitor/keyboard'
import { SplashScreen } from '@capacitor/splash-screen'
import Vant, { Locale, setToastDefaultOptions } from 'vant'
import 'vant/lib/index.css'
import { createApp } from 'vue'
import { isAndroid, isIOS, isNative } from '@/platform/device'
import { start } from '@/shell/history'
import { blurNumberInput } from '@/shell/keyboard'
import { formsWithSubScreens, pickingScreens } from '@/shell/routes'
import { loadScreen } from '@/shell/ScreenStack'
import { back, relaunch, stack, top } from '@/shell/stack'
import '@/shell/theme/index.css'
import { showError } from '@/service/api'
import { forgetOldVersion } from '@/service/update'
import { read } from '@/store/storage'
import { store } from '@/store/store'
import App from './App.vue'
import { globalComponents } from './components'
import './pages/home/home.vue' // most starts show it, so its code is in the start bundle

if (isAndroid) forgetOldVersion()
start(isAndroid ? () => void NativeApp.exitApp() : undefined)
if (!read('zqSysUserInfo') && !top.value.path.startsWith('/pages/login/')) relaunch('/pages/login/loginIndex')
if (!store.pickInfo && stack.value.some(({ path }) => pickingScreens.includes(path)))
  relaunch('/pages/pickeProcess/pickeTaskList')
const countAboveForm = [...stack.value].reverse().findIndex(({ path }) => formsWithSubScreens.includes(path))
if (countAboveForm > 0) back(countAboveForm)

Locale.add({ 'zh-CN': { confirm: '确定' } })
setToastDefaultOptions('success', { className: 'brief' })
// A toast only restarts its timer if one of its options has changed, so a repeated message needs a different duration.
setToastDefaultOptions('text', {
  get duration() {
    return 2000 + Math.random()
  },
})
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

if (isNative) void Keyboard.addListener('keyboardDidHide', blurNumberInput)
// The number keyboard of an iPhone has no key that closes it, only this bar does.
if (isIOS) void Keyboard.setAccessoryBarVisible({ isVisible: true })
// The keyboard makes the screen smaller: keeps the focused input visible.
addEventListener('resize', () =>
  document.activeElement?.closest('input, textarea')?.scrollIntoView({ block: 'nearest' }),
)

const app = createApp(App).use(Vant)
for (const [name, component] of Object.entries(globalComponents)) app.component(name, component)
app.config.errorHandler = (error) => showError(error)
addEventListener('unhandledrejection', (event) => {
  event.preventDefault()
  showError(event.reason)
})

// Shows the splash screen until the first screen is loaded.
loadScreen(top.value.path).finally(() => {
  app.mount('#app')
  void SplashScreen.hide()
})
