import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { createBackOffice } from './backoffice/index.ts'

/** The stand-in for the hosted service answers on the app's own port. */
const backOffice: Plugin = {
  name: 'back-office',
  configureServer: (server) => void server.middlewares.use(createBackOffice().answer),
  configurePreviewServer: (server) => void server.middlewares.use(createBackOffice().answer),
}

export default defineConfig({
  plugins: [vue(), backOffice],
  resolve: { alias: { '@': `${import.meta.dirname}/src` } },
  build: {
    // Phones without an app shop that renews the web view have old ones.
    target: ['chrome87', 'safari14'],
    chunkSizeWarningLimit: 1000,
    // The browser reads a file again when something in its outermost code needs a line number, as the start does: a short file starts sooner.
    rolldownOptions: {
      input: ['index.html', 'hybrid/html/local.html'],
      output: { codeSplitting: { groups: [{ name: 'kit', test: /node_modules.@?(vue|vant)/ }] } },
    },
  },
})
