import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** Replaces a file as a whole, so that a crash or a full disk leaves the old file intact. */
export function replaceFile(path: string, text: string) {
  mkdirSync(dirname(path), { recursive: true })
  const draft = `${path}.new`
  try {
    writeFileSync(draft, text)
    renameSync(draft, path)
  } catch (error) {
    rmSync(draft, { force: true })
    throw error
  }
}

/** Stores the user's settings and the shell's state between runs, by key. */
export class SettingsFile {
  constructor(readonly path: string) {}

  get(key: string): unknown {
    return this.#read()[key]
  }

  /** Reads the file again before writing, to keep edits that were made in the meantime. */
  set(key: string, value: unknown) {
    replaceFile(this.path, `${JSON.stringify({ ...this.#read(), [key]: value }, null, 2)}\n`)
  }

  #read(): Record<string, unknown> {
    let text: string
    try {
      text = readFileSync(this.path, 'utf8')
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {}
      throw error
    }
    try {
      const content = JSON.parse(text)
      if (content && typeof content === 'object' && !Array.isArray(content)) return content
    } catch {}
    const aside = `${this.path}.unreadable`
    renameSync(this.path, aside)
    console.error(`The settings file is damaged. It was renamed to ${aside}, and the default settings are used.`)
    return {}
  }
}
