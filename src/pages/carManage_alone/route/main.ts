import 'vant/lib/index.css'
import { createApp } from 'vue'
import '@/shell/theme/index.css'
import RoutePage from './RoutePage.vue'

createApp(RoutePage).mount('#app')
