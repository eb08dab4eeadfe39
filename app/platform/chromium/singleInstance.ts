import { existsSync, watch } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'

/** Maximum time to wait for the running program, in milliseconds. */
const RESPONSE_TIMEOUT = 2000
const signalFile = (profile: string) => join(profile, 'starts', 'call')

/**
 * Calls `started` whenever the program is started again with this profile. Each new start creates a file, and deleting
 * the file is the response. Returns a function that stops watching.
 */
export async function watchForStarts(profile: string, started: () => void) {
  const signal = signalFile(profile)
  await mkdir(join(signal, '..'), { recursive: true })
  const watcher = watch(join(signal, '..'), async () => {
    if (!existsSync(signal)) return
    await rm(signal, { force: true })
    started()
  })
  return () => watcher.close()
}

/** Notifies the running program with this profile that it was started again. Returns false if none responds. */
export async function notifyRunningInstance(profile: string) {
  const signal = signalFile(profile)
  if (!existsSync(join(signal, '..'))) return false
  await writeFile(signal, '')
  for (let waited = 0; waited < RESPONSE_TIMEOUT; waited += 20) {
    if (!existsSync(signal)) return true
    await pause(20)
  }
  await rm(signal, { force: true })
  return false
}
