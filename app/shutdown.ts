import { onLauncherDisconnect } from './updates/launcherChannel.ts'

/**
 * Calls `end` once when the program is asked to end: by Ctrl+C, the system, a closed terminal or its launcher. Several
 * of them may ask at the same time.
 */
export function onShutdownRequest(end: () => unknown) {
  let isAsked = false
  function ask() {
    if (!isAsked) end()
    isAsked = true
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, ask)
  onLauncherDisconnect(ask)
  // Writing to a closed terminal fails. Ignore that, so that a program that was started in the background keeps
  // running.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
}
