import { appendFileSync, readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { createBackOffice } from './backoffice/index.ts'

/** Serves the stand-in for the hosted service on the same port as the app. */
const backOffice: Plugin = {
  name: 'back-office',
  configureServer: (server) => void server.middlewares.use(createBackOffice().answer),
  configurePreviewServer: (server) => void server.middlewares.use(createBackOffice().answer),
}

/** Vite only collects licences. That of ECharts also asks for its notice. */
const echartsNotice: Plugin = {
  name: 'echarts-notice',
  writeBundle({ dir }) {
    appendFileSync(
      `${dir}/licenses.md`,
      `\n## Notice of echarts\n\n${readFileSync('node_modules/echarts/NOTICE', 'utf8')}\n`,
    )
  },
}

export default defineConfig({
  // Comments stay during development by default: <PagedList> would take one for the root element of a row.
  plugins: [vue({ template: { compilerOptions: { comments: false } } }), backOffice, echartsNotice],
  resolve: { alias: { '@': `${import.meta.dirname}/src` } },
  build: {
    // The web view of Android 10, which hand scanners never update, and the oldest iOS that Capacitor supports.
    target: ['chrome74', 'safari15'],
    license: { fileName: 'licenses.md' }, // the licences of the packages must ship with the app
    chunkSizeWarningLimit: 1000,
    // The app starts sooner if the libraries are in a separate file: the browser scans the start file for line breaks.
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
