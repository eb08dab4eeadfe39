import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'

/**
 * Returns whether the folder contains a damaged store. Another process reads it, since opening a damaged store may
 * crash the process.
 */
export async function isDamaged(folder: string) {
  if (!existsSync(folder)) return false
  const reader = spawn(process.execPath, [join(import.meta.dirname, 'readAll.mjs'), folder], { stdio: 'ignore' })
  return new Promise<boolean>((resolve, reject) => {
    reader.once('error', reject)
    reader.once('exit', (code, signal) =>
      // Windows has no signals and reports a crash with a large exit code.
      resolve(code ? code === 3 || code > 255 : ['SIGBUS', 'SIGSEGV', 'SIGABRT'].includes(signal!)),
    )
  })
}
