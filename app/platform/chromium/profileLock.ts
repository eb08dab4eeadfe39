import { readFile, readlink, rename, rm, symlink, writeFile } from 'node:fs/promises'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { machineId } from './machineId.ts'

/**
 * Returns the path of the browser's lock. It is a symbolic link whose target isn't a file, but the host name and the
 * process that uses the profile. It doesn't exist on Windows.
 */
const lockIn = (profile: string) => join(profile, 'SingletonLock')
const readLock = (profile: string) => readlink(lockIn(profile)).catch(() => undefined)
const noteIn = (profile: string) => join(profile, 'locked-by')

/** Records which machine has locked the profile, since the machine's name may change. */
export async function noteLock(profile: string) {
  const lock = await readLock(profile)
  const machine = lock && (await machineId())
  if (machine) await writeFile(noteIn(profile), `${lock} ${machine}`)
}

/**
 * Updates a lock from before this machine was renamed. Otherwise, the browser would take it for another machine's lock
 * and ask the user. The browser itself checks whether the process is still running.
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
