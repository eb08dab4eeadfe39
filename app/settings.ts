import { homedir } from 'node:os'
import { join } from 'node:path'
import type { SettingsFile } from './settingsFile.ts'

const HOME = join(import.meta.dirname, '..')

/** Each setting with its name in the environment and what holds without it. */
const SETTINGS = {
  /** The product's web host. */
  webHost: ['MIREVO_WEB_HOST', 'app.mirevo.example'],
  /** Hosts that the page asks for stored files and for moving pictures. */
  assetHost: ['MIREVO_ASSET_HOST', 'assets.mirevo.example'],
  gifHost: ['MIREVO_GIF_HOST', 'gifs.mirevo.example'],
  /** Says how the service is, by web host. */
  statusAddress: ['MIREVO_STATUS_ADDRESS', 'https://status.mirevo.example/statuses.json'],
  /** Where new versions are announced, and the key that must have signed them. */
  updateFeed: ['MIREVO_UPDATE_FEED', ''],
  updateKey: ['MIREVO_UPDATE_KEY', ''],
  /** The only hosts that documents to embed come from, separated by blanks. */
  embedHosts: ['MIREVO_EMBED_HOSTS', 'www.tiktok.com tiktok.com vm.tiktok.com'],
  /** The accounts that see the developer page, separated by blanks. */
  debugAccounts: ['MIREVO_DEBUG_ACCOUNTS', ''],
  /** The folder of the built page, or an address on this machine that serves it. */
  page: ['MIREVO_PAGE', join(HOME, 'dist/page')],
  /** The browser that draws the windows; left out, it is looked for. */
  program: ['CHROMIUM', ''],
} as const

export type Settings = Record<keyof typeof SETTINGS, string>

/** What the environment says holds over what is given, this over the settings file, and that over the defaults. */
export function readSettings(
  file: SettingsFile,
  given: Partial<Settings> = {},
  environment: NodeJS.ProcessEnv = process.env,
): Settings {
  const entries = Object.entries(SETTINGS).map(([name, [variable, usual]]) => {
    const kept = file.get(name)
    if (kept !== undefined && typeof kept !== 'string') throw new Error(`${file.path}: "${name}" must be a text.`)
    return [name, environment[variable] ?? given[name as keyof Settings] ?? kept ?? usual]
  })
  return Object.fromEntries(entries)
}

/** Where the program keeps what belongs to the person who uses it. */
export function userFolder(platform = process.platform, environment = process.env) {
  if (environment.MIREVO_FOLDER) return environment.MIREVO_FOLDER
  const folders: Partial<Record<NodeJS.Platform, string>> = {
    win32: environment.APPDATA ?? join(homedir(), 'AppData/Roaming'),
    darwin: join(homedir(), 'Library/Application Support'),
  }
  return join(folders[platform] ?? environment.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'Mirevo')
}
