import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'

/** Whether there is a store in the folder that can't be read whole. Opening it could end this program without a word. */
export async function isDamaged(folder: string) {
  if (!existsSync(folder)) return false
  const reader = spawn(process.execPath, [join(import.meta.dirname, 'readAll.mjs'), folder], { stdio: 'ignore' })
  return new Promise<boolean>((resolve, reject) => {
    reader.once('error', reject)
    reader.once('exit', (code, signal) =>
      // Windows has no signals and tells such an end by a large number.
      resolve(code ? code === 3 || code > 255 : ['SIGBUS', 'SIGSEGV', 'SIGABRT'].includes(signal!)),
    )
  })
}
