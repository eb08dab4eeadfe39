import type { App, Plugin } from 'vue'
import type { Router } from 'vue-router'
import { logError } from '#client/util/errors.ts'
import { config } from '#ui/kit/base/config.ts'
import { report } from './report.ts'

const context: Record<string, string> = {}

/** Adds a value to all later reports. */
export function setReportExtra(name: string, value: string) {
  context[name] = value
}

/** Returns the name and the stack of an error, but not its message, which can quote a user's text. */
const placeOf = (error: unknown) =>
  error instanceof Error
    ? { name: error.name, stack: error.stack?.split('\n').filter(line => /^\s*at /.test(line)) }
    : { name: typeof error }

/** Reports errors and the duration of each navigation. */
export const ErrorReportingPlugin: Plugin<[{ router: Router }]> = {
  install(app, { router }) {
    try {
      const address = new URL(config.errorReportingAddress).href
      const send = (kind: string, facts: object) =>
        report(address, { kind, environment: 'desktop', ...context, page: router.currentRoute.value.name, ...facts })
      followErrors(app, error => send('error', placeOf(error)))
      followNavigation(router, milliseconds => send('navigation', { milliseconds }))
    } catch (error) {
      logError(error)
    }
  },
}

function followErrors(app: App, tell: (error: unknown) => void) {
  app.config.errorHandler = error => {
    console.error(error)
    tell(error)
  }
  window.addEventListener('error', ({ error }) => tell(error))
  window.addEventListener('unhandledrejection', ({ reason }) => tell(reason))
}

function followNavigation(router: Router, tell: (milliseconds: number) => void) {
  let started = performance.now()
  router.beforeEach(() => {
    started = performance.now()
  })
  router.afterEach(() => tell(Math.round(performance.now() - started)))
}
