import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium } from './app/platform/chromium/findChromium.mjs'
import { closedLayers } from './tools/closedLayers.ts'
import { retriedTests } from './tools/retriedTests.ts'

const browserArgs = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
]
const ignored = ['**/node_modules/**', '**/dist/**']

/** In milliseconds. Importing a test's modules is slow on a busy machine. */
const testTimeout = 30_000
/** In milliseconds. Tests with two users in whole pages have many steps, each with its own timeout. */
const longTestTimeout = 120_000
/**
 * Maximum number of workers for the tests in Node and, separately, for those in a browser. Both run at the same time.
 */
const maxWorkers = 4
/** Timeout for expectations that are polled, in milliseconds. Pages render slowly on a busy machine. */
const expectSoon = { poll: { timeout: 10_000 } }
/** Number of retries. They hide faults, so only CI retries, and lists the tests that needed it. */
const retry = process.env.CI ? 2 : 0

/**
 * `*.test.ts` runs in Node, below `ui/` with a simulated DOM. `*.browser.test.ts` runs in Chromium. The tests in
 * `tests/page/` open the built page.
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
        // Bundle all packages before the tests begin: a package that is discovered later would reload the page during a
        // test.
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
            provider: playwright({ launchOptions: { executablePath: findChromium(), args: browserArgs } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
