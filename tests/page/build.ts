/** Builds the page once for all tests of it, into a folder of its own. */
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

export default async function buildPage(project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'mirevo-page-'))
  const vite = join(ROOT, 'node_modules/vite/bin/vite.js')
  const options = ['--logLevel', 'warn', '--bypass-lock', '--emptyOutDir', '--outDir', folder]
  const env = { ...process.env, NODE_ENV: 'production' }
  await promisify(execFile)(process.execPath, [vite, 'build', ...options], { cwd: ROOT, env })
  project.provide('page', folder)
  return () => rmSync(folder, { recursive: true, force: true })
}
