import { accessSync, constants, mkdirSync } from 'node:fs'

/** Creates a folder and checks that it is writable. Throws an error with a readable reason. */
export function makeFolder(path: string) {
  try {
    mkdirSync(path, { recursive: true })
    accessSync(path, constants.W_OK)
  } catch (error) {
    // Node puts an error code before the reason and the system call after it.
    const reason = (error as Error).message.replace(/^\w+: |, .*$/g, '')
    throw new Error(`The folder ${path} can't be used: ${reason}.`)
  }
}
