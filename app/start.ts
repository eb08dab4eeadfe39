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
/** No server answers here: the page has an origin of its own, so that its paths and its storage are stable. */
const ORIGIN = 'https://app.mirevo.localhost'

/**
 * Opens the product's windows. `folder` keeps what belongs to the person; what is `given` holds over the settings file there.
 * Null when the program runs already: its window then comes forward.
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
    // By host, so that accounts of one server never meet another.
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
    mayRestart: () => shell.mayRestart(),
    showNotice: (title, text) => platform.showNotice(title, text),
    showError: (title, text) => shell.showError(title, text),
    quit: () => shell.quit(),
  })
  return shell
}

/** The page reads them beside itself, as it does in a plain browser. */
function writePageSettings(folder: string, { webHost, assetHost, gifHost, debugAccounts }: Settings) {
  const beside = join(folder, 'page')
  const path = join(beside, 'settings.json')
  const debugAccountIds = debugAccounts.split(' ').filter(Boolean).map(Number)
  const text = JSON.stringify({ webHost, assetHost, gifHost, secure: false, debugAccountIds })
  // Mostly they are there already, and a full disk is then no hindrance.
  if (!existsSync(path) || readFileSync(path, 'utf8') !== text) replaceFile(path, text)
  return beside
}
