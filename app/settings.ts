import { homedir } from 'node:os'
import { join } from 'node:path'
import type { SettingsFile } from './settingsFile.ts'

const HOME = join(import.meta.dirname, '..')

/** The environment variable and the default value of each setting. */
const SETTINGS = {
  /** The product's web host. */
  webHost: ['MIREVO_WEB_HOST', 'app.mirevo.example'],
  /** Hosts of stored files, and of GIFs. */
  assetHost: ['MIREVO_ASSET_HOST', 'assets.mirevo.example'],
  gifHost: ['MIREVO_GIF_HOST', 'gifs.mirevo.example'],
  /** Address of the service's status file, which is keyed by web host. */
  statusAddress: ['MIREVO_STATUS_ADDRESS', 'https://status.mirevo.example/statuses.json'],
  /** Address of the update feed, and the public key that verifies its releases. */
  updateFeed: ['MIREVO_UPDATE_FEED', ''],
  updateKey: ['MIREVO_UPDATE_KEY', ''],
  /** Hosts from which documents may be embedded, separated by spaces. */
  embedHosts: ['MIREVO_EMBED_HOSTS', 'www.tiktok.com tiktok.com vm.tiktok.com'],
  /** IDs of the accounts that see the developer page, separated by spaces. */
  debugAccounts: ['MIREVO_DEBUG_ACCOUNTS', ''],
  /** The folder of the built page, or an address on this machine that serves it. */
  page: ['MIREVO_PAGE', join(HOME, 'dist/page')],
  /** Path of the browser that shows the windows. If empty, the shell searches for one. */
  program: ['CHROMIUM', ''],
} as const

export type Settings = Record<keyof typeof SETTINGS, string>

/**
 * Reads the settings. The environment overrides `given`, which overrides the settings file, which overrides the
 * defaults.
 */
export function readSettings(
  file: SettingsFile,
  given: Partial<Settings> = {},
  environment: NodeJS.ProcessEnv = process.env,
): Settings {
  const entries = Object.entries(SETTINGS).map(([name, [variable, usual]]) => {
    const kept = file.get(name)
    if (kept !== undefined && typeof kept !== 'string') throw new Error(`${file.path}: "${name}" must be a string.`)
    return [name, environment[variable] ?? given[name as keyof Settings] ?? kept ?? usual]
  })
  return Object.fromEntries(entries)
}

/** Returns the folder for the user's data. */
export function userFolder(platform = process.platform, environment = process.env) {
  if (environment.MIREVO_FOLDER) return environment.MIREVO_FOLDER
  const folders: Partial<Record<NodeJS.Platform, string>> = {
    win32: environment.APPDATA ?? join(homedir(), 'AppData/Roaming'),
    darwin: join(homedir(), 'Library/Application Support'),
  }
  return join(folders[platform] ?? environment.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'Mirevo')
}
