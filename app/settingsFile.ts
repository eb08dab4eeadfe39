import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** Holds what a person has set and what the shell remembers between runs, by key. */
export class SettingsFile {
  constructor(readonly path: string) {}

  get(key: string): unknown {
    return this.#read()[key]
  }

  /** Reads anew before it writes, so that what was edited meanwhile stays. */
  set(key: string, value: unknown) {
    const text = JSON.stringify({ ...this.#read(), [key]: value }, null, 2)
    mkdirSync(dirname(this.path), { recursive: true })
    // A crash while writing leaves the old file whole.
    const draft = `${this.path}.new`
    writeFileSync(draft, `${text}\n`)
    renameSync(draft, this.path)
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
    console.error(`The settings file was not readable. It is kept as ${aside}, and the defaults hold.`)
    return {}
  }
}
