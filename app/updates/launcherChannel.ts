/** Connects a program with the launcher that started it. Without a launcher, messages are ignored. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { versionsFolder } from './versions.ts'

export type LauncherMessage = 'seen' | 'started' | 'restart'

const HERE = join(import.meta.dirname, '../..')
/** The installation folder, which stays the same across updates. */
export const INSTALLATION_FOLDER = process.env.MIREVO_HOME ?? HERE

export const runningVersion = (): string => JSON.parse(readFileSync(join(HERE, 'package.json'), 'utf8')).version
export const downloadedVersionsFolder = () => versionsFolder(INSTALLATION_FOLDER)
export const hasLauncher = () => Boolean(process.env.MIREVO_HOME)

const send = (message: LauncherMessage) =>
  new Promise<void>(resolve => {
    if (hasLauncher() && process.connected) process.send!(message, () => resolve())
    else resolve()
  })

/** Tells the launcher that the program's first window is visible. */
export const reportWindowVisible = () => send('seen')

/** Tells the launcher that the program is ready. The launcher treats a release that never does so as broken. */
export const reportReady = () => send('started')

/** Calls `end` when the launcher has exited or was asked to end. */
export function onLauncherDisconnect(end: () => void) {
  if (!hasLauncher()) return
  if (!process.connected) return end()
  process.once('disconnect', end)
  process.channel?.unref()
}

/** Asks the launcher to start the newest version once this one has ended. */
export const requestRestart = () => send('restart')
