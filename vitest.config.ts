import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium } from './app/platform/chromium/findChromium.mjs'
import { closedLayers } from './tools/closedLayers.ts'
import { retriedTests } from './tools/retriedTests.ts'

const quiet = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
]
const ignored = ['**/node_modules/**', '**/dist/**']

/** On a busy machine, loading the modules that a test asks for takes its time. */
const testTimeout = 30_000
/** What two people do in whole pages is many steps, each with a limit of its own. */
const longTestTimeout = 120_000
/** Of each kind: those in Node and the pages of a browser run beside each other. */
const maxWorkers = 4
/** How long what a page is about to show may take on a busy machine. */
const expectSoon = { poll: { timeout: 10_000 } }
/** A second try hides a fault, so only CI has any, and lists the tests that needed them. */
const retry = process.env.CI ? 2 : 0

/**
 * `*.test.ts` runs in Node, below `ui/` with a light imitation of a page; `*.browser.test.ts` in a real Chromium.
 * `tests/page/` opens the built page.
 */
export default defineConfig({
  test: {
    silent: 'passed-only',
    reporters: ['default', retriedTests],
    maxWorkers,
    projects: [
      {
        test: {
          name: 'node',
          testTimeout,
          retry,
          include: ['**/*.test.ts'],
          exclude: [...ignored, 'ui/**', 'tests/page/**', '**/*.browser.test.ts'],
        },
      },
      {
        test: {
          name: 'site',
          testTimeout: longTestTimeout,
          retry,
          expect: expectSoon,
          include: ['tests/page/*.test.ts'],
          globalSetup: 'tests/page/build.ts',
        },
      },
      {
        plugins: [vue()],
        test: {
          name: 'page',
          testTimeout,
          retry,
          environment: 'happy-dom',
          include: ['ui/**/*.test.ts'],
          exclude: [...ignored, '**/*.browser.test.ts'],
        },
      },
      {
        plugins: [vue(), closedLayers],
        // Packages are bundled anew before the tests begin: one found on the way would reload the page under a running test.
        optimizeDeps: { force: true, entries: '**/*.browser.test.ts' },
        test: {
          name: 'browser',
          testTimeout,
          retry,
          maxWorkers,
          expect: expectSoon,
          include: ['**/*.browser.test.ts'],
          exclude: ignored,
          globalSetup: 'protocol/runtime/connection.peer.ts',
          setupFiles: 'tools/freshStorage.ts',
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findChromium(), args: quiet } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
