import { existsSync, watch } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'

const ANSWER_TIME = 2000
const callIn = (profile: string) => join(profile, 'starts', 'call')

/** Hears of further starts with the same profile. Each call is a file, taken away as the answer. */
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

/** Tells the program that runs with this profile that it was started again. False when nobody hears it. */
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
