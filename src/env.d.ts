import type { globalComponents } from './components'

/** The settings in .env. */
interface Settings {
  VITE_SERVICE_HOST: string
  VITE_CIPHER_KEY: string
  VITE_DEMO_COMPANY: string
  VITE_DEMO_USER: string
  VITE_DEMO_PASSWORD: string
  VITE_APP_STORE_ID: string
  VITE_PUSH: 'on' | 'off'
  VITE_MAP_TILES: string
  VITE_MAP_TILES_SYSTEM: 'wgs84' | 'gcj02'
  VITE_MAP_SERVICE: string
  VITE_MAP_KEY: string
  VITE_ROUTE_SERVICE: string
  VITE_ROUTE_KEY: string
  VITE_CUSTOMER_PASSWORD: string
  VITE_PICTURE_FOOTER: string
}

type Parts = typeof globalComponents

declare global {
  interface ViteTypeOptions {
    strictImportMetaEnv: unknown
  }
  interface ImportMetaEnv extends Settings {}
}

declare module 'vue' {
  interface GlobalComponents extends Parts {}
}
