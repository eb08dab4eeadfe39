/**
 * Manages the folders of downloaded releases. A folder is named after its version only once it is complete. A release
 * that failed to start is renamed to VERSION.failed, so that it isn't downloaded again.
 */
import { existsSync, readdirSync, renameSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'

const compareVersions = new Intl.Collator('en', { numeric: true }).compare

export const isVersion = (text: string) => /^\d+\.\d+\.\d+$/.test(text)
export const isNewer = (version: string, than: string) => compareVersions(version, than) > 0

export const versionsFolder = (home: string) => join(home, 'dist/versions')

/** Returns the complete versions in a folder, newest first. */
export function completeVersions(folder: string) {
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .filter(isVersion)
    .sort((a, b) => compareVersions(b, a))
}

export const markFailed = (folder: string, version: string) =>
  renameSync(join(folder, version), join(folder, `${version}.failed`))

export const isDownloadedOrFailed = (folder: string, version: string) =>
  existsSync(join(folder, version)) || existsSync(join(folder, `${version}.failed`))

export async function removeAllBut(folder: string, versions: string[]) {
  const others = readdirSync(folder).filter(name => !versions.includes(name))
  await Promise.all(others.map(name => rm(join(folder, name), { recursive: true, force: true })))
}
