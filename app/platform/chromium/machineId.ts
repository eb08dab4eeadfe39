import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

/** What tells this machine from others whatever its name is. Windows isn't asked. */
export async function machineId() {
  if (process.platform === 'linux') return (await readFile('/etc/machine-id', 'utf8')).trim()
  const { stdout } = await promisify(execFile)('ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice'])
  return /"IOPlatformUUID" = "(.+)"/.exec(stdout)?.[1]
}
