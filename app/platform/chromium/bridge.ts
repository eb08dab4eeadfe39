import type { WindowOptions } from '../platform.ts'
import type { PageScript } from './pageScript.ts'

/** Defines a frozen global object for each bridge, before the page's own scripts run. */
export const bridge = (bridges: NonNullable<WindowOptions['bridges']>): PageScript<Record<string, string[]>> => ({
  shared: true,
  data: Object.fromEntries(Object.entries(bridges).map(([name, requests]) => [name, Object.keys(requests)])),
  requests: Object.fromEntries(
    Object.entries(bridges).flatMap(([name, requests]) =>
      Object.entries(requests).map(([request, handler]) => [`${name}.${request}`, handler]),
    ),
  ),
  run(ask, names) {
    for (const [name, requests] of Object.entries(names)) {
      const operations = requests.map(request => [request, (...args: unknown[]) => ask(`${name}.${request}`, ...args)])
      Object.defineProperty(globalThis, name, { value: Object.freeze(Object.fromEntries(operations)) })
    }
  },
})
