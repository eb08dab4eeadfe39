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
    // In kB, of what every page needs: the server sends a quarter of that.
    chunkSizeWarningLimit: 1200,
    // Models are told apart by their classes' names.
    rolldownOptions: {
      output: {
        keepNames: true,
        // A few files in place of hundreds, most of them smaller than the request for them.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'] },
            {
              // What only some pages share. Small sets of pages share a file, so that one may bring a little too much.
              name: 'kit',
              test: /[\\/](ui[\\/]kit|client|reka-ui)[\\/]/,
              minShareCount: 2,
              entriesAware: true,
              entriesAwareMergeThreshold: 40_000,
            },
          ],
        },
      },
    },
  },
  server: {
    proxy: {
      ...Object.fromEntries(SERVED.map(path => [`^${path}(/|\\?|$)`, { target: SERVER }])),
      '/torvel': { target: SERVER, ws: true },
    },
  },
})
