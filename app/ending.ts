import { whenLauncherLetsGo } from './updates/launched.ts'

/**
 * Calls `end` when the program is asked to end: by Ctrl+C, the system, a closed terminal or its launcher. Several of them
 * may ask at the same time, and some twice.
 */
export function whenAskedToEnd(end: () => unknown) {
  let isAsked = false
  function ask() {
    if (!isAsked) end()
    isAsked = true
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, ask)
  whenLauncherLetsGo(ask)
  // A terminal that was closed takes no more words. What was left running from it goes on.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
}
