import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

/** Returns an ID of this machine that doesn't depend on its name. Not used on Windows. */
export async function machineId() {
  if (process.platform === 'linux') return (await readFile('/etc/machine-id', 'utf8')).trim()
  const { stdout } = await promisify(execFile)('ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice'])
  return /"IOPlatformUUID" = "(.+)"/.exec(stdout)?.[1]
}
