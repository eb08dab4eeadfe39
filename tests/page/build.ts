/** Builds the page once for all page tests. */
import { execFile } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the built page. */
    page: string
  }
}

const ROOT = join(import.meta.dirname, '../..')

/** Builds the page into a temporary folder, which `remove` deletes. */
export async function buildPage() {
  const folder = mkdtempSync(join(tmpdir(), 'mirevo-page-'))
  const vite = join(ROOT, 'node_modules/vite/bin/vite.js')
  const options = ['--logLevel', 'warn', '--bypass-lock', '--emptyOutDir', '--outDir', folder]
  const env = { ...process.env, NODE_ENV: 'production' }
  await promisify(execFile)(process.execPath, [vite, 'build', ...options], { cwd: ROOT, env })
  return { folder, remove: () => rmSync(folder, { recursive: true, force: true }) }
}

export default async function buildForTests(project: TestProject) {
  const { folder, remove } = await buildPage()
  project.provide('page', folder)
  return remove
}
