import { getRouter } from '#client/navigation/router.ts'
import { logError } from '#client/util/errors.ts'
import { config } from '#ui/kit/base/config.ts'
import { setReportExtra } from './errorReporting.ts'
import { report } from './report.ts'

/** Records the opened pages and the kinds of clicked controls, but no texts, inputs or URLs. */
export const SessionReplayPlugin = {
  install() {
    try {
      const path = `/${config.sessionReplayApp}/${crypto.randomUUID()}`
      const session = new URL(path, config.sessionReplayAddress).href
      const began = performance.now()
      const record = (step: object) => report(session, { at: Math.round(performance.now() - began), ...step })
      getRouter().afterEach(({ name }) => record({ page: name }))
      window.addEventListener('click', ({ target }) => record({ pressed: controlOf(target) }), { capture: true })
      if (config.UseErrorReporting) setReportExtra('sessionURL', session)
    } catch (error) {
      logError(error)
    }
  },
}

const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? target.closest('button, a, input, textarea, [role]')?.classList[0] : undefined
