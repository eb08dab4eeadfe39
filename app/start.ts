import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { isLoopback } from './contentPolicy.ts'
import { makeFolder } from './folder.ts'
import { pagePolicy } from './headers.ts'
import { openPlatform } from './platform/index.ts'
import { openKeyStore } from './secrets.ts'
import { readSettings, type Settings } from './settings.ts'
import { replaceFile, SettingsFile } from './settingsFile.ts'
import { Shell } from './shell.ts'
import { startUpdates } from './updates/updates.ts'

const HOME = join(import.meta.dirname, '..')
/**
 * The page's own origin, which keeps its paths and its storage stable. The shell serves it without a server.
 */
const ORIGIN = 'https://app.mirevo.localhost'

/**
 * Opens the product's windows. `folder` contains the user's data; `given` overrides the settings file in it. Returns
 * null if the program is already running, and brings its window to the front.
 */
export async function startShell(folder: string, given: Partial<Settings> = {}): Promise<Shell | null> {
  makeFolder(folder)
  const file = new SettingsFile(join(folder, 'settings.json'))
  const settings = readSettings(file, given)
  const { webHost, assetHost, gifHost, page, program } = settings
  const isServed = /^https?:/.test(page)

  const platform = await openPlatform({
    pages: {
      origin: ORIGIN,
      policy: pagePolicy(settings),
      folders: [
        writePageSettings(folder, settings),
        ...(isServed ? [] : [page]),
        join(HOME, 'app/splash'),
        join(HOME, 'public'),
      ],
    },
    profile: join(folder, 'profile'),
    icon: join(HOME, 'public/icons/256.png'),
    localHosts: [webHost, assetHost, gifHost].filter(isLoopback),
    program: program || undefined,
  })
  if (!platform) return null

  const shell = new Shell({
    platform,
    settings,
    file,
    // By host, to keep the accounts of different servers apart.
    secrets: await openKeyStore(`Mirevo ${webHost}`),
    pageAddress: isServed ? page : `${ORIGIN}/`,
    splashAddress: `${ORIGIN}/splash.html`,
  })
  try {
    await shell.start()
  } catch (error) {
    await platform.quit()
    throw error
  }
  startUpdates({
    feed: settings.updateFeed,
    publicKey: settings.updateKey,
    canRestart: () => shell.canRestart(),
    showNotification: (title, text) => platform.showNotification(title, text),
    showError: (title, text) => shell.showError(title, text),
    quit: () => shell.quit(),
  })
  return shell
}

/**
 * Writes the page's settings file and returns its folder. The page loads the file from its own origin, as in a browser.
 */
function writePageSettings(folder: string, { webHost, assetHost, gifHost, debugAccounts }: Settings) {
  const pageFolder = join(folder, 'page')
  const path = join(pageFolder, 'settings.json')
  const debugAccountIds = debugAccounts.split(' ').filter(Boolean).map(Number)
  const text = JSON.stringify({ webHost, assetHost, gifHost, secure: false, debugAccountIds })
  // Write only changes, so that the program usually starts even if the disk is full.
  if (!existsSync(path) || readFileSync(path, 'utf8') !== text) replaceFile(path, text)
  return pageFolder
}
