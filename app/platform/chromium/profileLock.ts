import { readFile, readlink, rename, rm, symlink, writeFile } from 'node:fs/promises'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { machineId } from './machineId.ts'

/**
 * The browser's lock is a link that leads nowhere: its target is the name of the machine and the process that has the
 * profile. On Windows there is none.
 */
const lockIn = (profile: string) => join(profile, 'SingletonLock')
const readLock = (profile: string) => readlink(lockIn(profile)).catch(() => undefined)
const noteIn = (profile: string) => join(profile, 'locked-by')

/** Notes which machine has locked the profile, since its name may change. */
export async function noteLock(profile: string) {
  const lock = await readLock(profile)
  const machine = lock && (await machineId())
  if (machine) await writeFile(noteIn(profile), `${lock} ${machine}`)
}

/**
 * A browser takes a lock with another name for another machine's, and asks what to do. Where this machine had that name
 * before, the lock gets the present one, and the browser finds out by itself whether the process still runs.
 */
export async function renameLock(profile: string) {
  const lock = await readLock(profile)
  if (!lock) return
  const renamed = `${hostname()}-${lock.slice(lock.lastIndexOf('-') + 1)}`
  if (lock === renamed || (await readFile(noteIn(profile), 'utf8')) !== `${lock} ${await machineId()}`) return
  const link = `${lockIn(profile)}.new`
  await rm(link, { force: true })
  await symlink(renamed, link)
  await rename(link, lockIn(profile))
  await noteLock(profile)
}
