import { execFileSync } from 'node:child_process'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { closedLayers } from './tools/closedLayers.ts'

/** What only the local server can answer. `npm run dev` starts one and names it here. */
const SERVER = process.env.MIREVO_SERVER ?? 'http://127.0.0.1:4760'
const SERVED = ['/assets/staging', '/asset', '/mail', '/mail.json', '/settings.json', '/statuses.json']

function commit() {
  try {
    return process.env.MIREVO_COMMIT || execFileSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8' }).trim()
  } catch {
    return 'unknown'
  }
}

/** Only a built page knows its commit; one under development says so. */
const buildFacts: Plugin = {
  name: 'build-facts',
  config: (_, { command }) =>
    command === 'build'
      ? { define: { __COMMIT__: JSON.stringify(commit()), __BUILD_DATE__: JSON.stringify(new Date().toISOString()) } }
      : {},
}

export default defineConfig({
  plugins: [vue(), buildFacts, closedLayers],
  // Leaves `:dir()` (feature 4) as it is: in its place, the build would ask for a language.
  css: { lightningcss: { exclude: 4 } },
  build: {
    outDir: 'dist/page',
    // The server and the shell deliver `public/` themselves.
    copyPublicDir: false,
    // The editor's, in kB: it comes with the first chat and not before.
    chunkSizeWarningLimit: 800,
    // Models are told apart by their classes' names.
    rolldownOptions: { output: { keepNames: true } },
  },
  server: {
    proxy: {
      ...Object.fromEntries(SERVED.map(path => [`^${path}(/|\\?|$)`, { target: SERVER }])),
      '/torvel': { target: SERVER, ws: true },
    },
  },
})
