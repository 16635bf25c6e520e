import Vant, * as vant from 'vant'
import 'vant/lib/index.css'
import { createApp } from 'vue'
import { globalComponents } from '@/components'
import { start } from '@/shell/history'
import { ScreenStack } from '@/shell/ScreenStack'
import * as nav from '@/shell/stack'
import '@/shell/theme/index.css'
import { sendRequest, signOut } from '@/service/http'

/** The app without its screens. Tests control it through global variables. */
Object.assign(window, { nav, vant, sendRequest, signOut, events: [] })
start()
const app = createApp(ScreenStack).use(Vant)
for (const [name, component] of Object.entries(globalComponents)) app.component(name, component)
app.mount('#app')
