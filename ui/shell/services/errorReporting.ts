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
const errorSummary = (error: unknown) =>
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
      watchErrors(app, error => send('error', errorSummary(error)))
      watchNavigation(router, milliseconds => send('navigation', { milliseconds }))
    } catch (error) {
      logError(error)
    }
  },
}

function watchErrors(app: App, send: (error: unknown) => void) {
  app.config.errorHandler = error => {
    console.error(error)
    send(error)
  }
  window.addEventListener('error', ({ error }) => send(error))
  window.addEventListener('unhandledrejection', ({ reason }) => send(reason))
}

function watchNavigation(router: Router, send: (milliseconds: number) => void) {
  let started = performance.now()
  router.beforeEach(() => {
    started = performance.now()
  })
  router.afterEach(() => send(Math.round(performance.now() - started)))
}
