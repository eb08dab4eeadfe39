import { execFileSync } from 'node:child_process'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { closedLayers } from './tools/closedLayers.ts'

/** Address of the local server, which answers the paths in SERVED. `npm run dev` starts one and sets this variable. */
const SERVER = process.env.MIREVO_SERVER ?? 'http://127.0.0.1:4760'
const SERVED = ['/assets/staging', '/asset', '/mail', '/mail.json', '/settings.json', '/statuses.json']

function commit() {
  try {
    return process.env.MIREVO_COMMIT || execFileSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8' }).trim()
  } catch {
    return 'unknown'
  }
}

/** Defines the commit and the build date in production builds only. */
const buildFacts: Plugin = {
  name: 'build-facts',
  config: (_, { command }) =>
    command === 'build'
      ? { define: { __COMMIT__: JSON.stringify(commit()), __BUILD_DATE__: JSON.stringify(new Date().toISOString()) } }
      : {},
}

export default defineConfig({
  plugins: [vue(), buildFacts, closedLayers],
  // Keeps `:dir()` (feature 4), which the build would otherwise replace with a list of languages.
  css: { lightningcss: { exclude: 4 } },
  build: {
    outDir: 'dist/page',
    // The server and the shell serve `public/` themselves.
    copyPublicDir: false,
    // In kB, before compression. The largest chunk is the one that every page loads; compressed, it is a quarter of
    // that.
    chunkSizeWarningLimit: 1200,
    // Models are identified by their class names.
    rolldownOptions: {
      output: {
        keepNames: true,
        // Creates a few files instead of hundreds, most of which would be smaller than the request for them.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'] },
            {
              // Modules that only some pages share. Small chunks are merged, so a page may load a little code that it
              // doesn't need.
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
