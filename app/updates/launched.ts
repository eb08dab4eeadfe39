/** What a program knows of the launcher that started it, and says to it. Started by hand, it has nobody to tell. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { versionsFolder } from './versions.ts'

export type LauncherMessage = 'seen' | 'started' | 'restart'

const HERE = join(import.meta.dirname, '../..')
/** The folder that stays when versions change. */
export const INSTALLED = process.env.MIREVO_HOME ?? HERE

export const runningVersion = (): string => JSON.parse(readFileSync(join(HERE, 'package.json'), 'utf8')).version
export const versionsBeside = () => versionsFolder(INSTALLED)
export const hasLauncher = () => Boolean(process.env.MIREVO_HOME)

const tell = (message: LauncherMessage) =>
  new Promise<void>(resolve => {
    if (hasLauncher() && process.connected) process.send!(message, () => resolve())
    else resolve()
  })

/** To be said as soon as the person sees that the program starts. */
export const reportSight = () => tell('seen')

/** To be said as soon as the program can be used. The launcher takes a release for broken that never says so. */
export const reportStart = () => tell('started')

/** Calls `end` when the launcher has gone, or has been asked to end. */
export function whenLauncherLetsGo(end: () => void) {
  if (!hasLauncher()) return
  if (!process.connected) return end()
  process.once('disconnect', end)
  process.channel?.unref()
}

/** The newest version starts as soon as this one has ended. */
export const askForRestart = () => tell('restart')
