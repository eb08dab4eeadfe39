import { accessSync, constants, mkdirSync } from 'node:fs'

/** Makes a folder that the program keeps things in, or says in a sentence why it can't. */
export function makeFolder(path: string) {
  try {
    mkdirSync(path, { recursive: true })
    accessSync(path, constants.W_OK)
  } catch (error) {
    // Node puts a code before the reason, and the call behind it.
    const reason = (error as Error).message.replace(/^\w+: |, .*$/g, '')
    throw new Error(`Nothing can be kept in ${path}: ${reason}.`)
  }
}
