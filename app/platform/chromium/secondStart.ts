import { existsSync, watch } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'

/** Maximum time to wait for the running program, in milliseconds. */
const ANSWER_TIME = 2000
const callIn = (profile: string) => join(profile, 'starts', 'call')

/**
 * Calls `started` whenever the program is started again with this profile. Each new start creates a file, and deleting
 * the file is the response. Returns a function that stops watching.
 */
export async function hearStarts(profile: string, started: () => void) {
  const call = callIn(profile)
  await mkdir(join(call, '..'), { recursive: true })
  const watcher = watch(join(call, '..'), async () => {
    if (!existsSync(call)) return
    await rm(call, { force: true })
    started()
  })
  return () => watcher.close()
}

/** Notifies the running program with this profile that it was started again. Returns false if none responds. */
export async function callRunning(profile: string) {
  const call = callIn(profile)
  if (!existsSync(join(call, '..'))) return false
  await writeFile(call, '')
  for (let waited = 0; waited < ANSWER_TIME; waited += 20) {
    if (!existsSync(call)) return true
    await pause(20)
  }
  await rm(call, { force: true })
  return false
}
