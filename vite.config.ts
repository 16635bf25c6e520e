import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { createBackOffice } from './backoffice/index.ts'

/** Serves the stand-in for the hosted service on the same port as the app. */
const backOffice: Plugin = {
  name: 'back-office',
  configureServer: (server) => void server.middlewares.use(createBackOffice().answer),
  configurePreviewServer: (server) => void server.middlewares.use(createBackOffice().answer),
}

export default defineConfig({
  plugins: [vue(), backOffice],
  resolve: { alias: { '@': `${import.meta.dirname}/src` } },
  build: {
    // The web view of Android 10, which hand scanners never update, and the oldest iOS that Capacitor supports.
    target: ['chrome74', 'safari15'],
    license: { fileName: 'licenses.md' }, // the licences of the packages must ship with the app
    chunkSizeWarningLimit: 1000,
    // Startup code needs line numbers, and the browser scans its file for them: faster without the libraries.
    rolldownOptions: {
      input: ['index.html', 'hybrid/html/local.html'],
      checks: { ineffectiveDynamicImport: false }, // the home tab is in the start bundle on purpose
      output: {
        codeSplitting: { groups: [{ name: 'kit', test: /node_modules.@?(vue|vant)/ }] },
        // Newer browsers compile each file as a whole while it loads, instead of each function when it is first called.
        postBanner: '//# allFunctionsCalledOnLoad',
      },
    },
  },
})
