import { shellBridge } from './bridge.ts'
import { headerRules } from './headers.ts'
import { outsideAddress } from './outside.ts'
import { placeWithin } from './platform/bounds.ts'
import type { Platform, ShellWindow } from './platform/platform.ts'
import type { Secrets } from './secrets.ts'
import type { Settings } from './settings.ts'
import type { SettingsFile } from './settingsFile.ts'
import { reportWindowVisible } from './updates/launcherChannel.ts'
import { windowStateKeeper } from './windowState.ts'

/** Minimum size of the page for its wide layout, in pixels. */
const MIN_WIDTH = 1025
const MIN_HEIGHT = 769
const SPLASH = { width: 600, height: 400 }
/** Delay after which the main window is shown even if its page isn't ready, in milliseconds. */
const SPLASH_FALLBACK = 10_000

interface ShellParts {
  platform: Platform
  settings: Settings
  file: SettingsFile
  /** The page's secrets; null if the system has no key store. */
  secrets: Secrets | null
  pageAddress: string
  splashAddress: string
}

/** Manages the two windows: the splash screen while the page loads, then the main window with the page. */
export class Shell {
  /** Resolves once every window is closed and the engine has ended. */
  readonly ended: Promise<void>
  #end!: () => void
  #splash: ShellWindow | null = null
  /** Set before the window is open, so that requests from the page can wait for it. */
  #main: Promise<ShellWindow> | null = null
  #maximizeFirst = false
  #hadFocus = false
  #fallback?: NodeJS.Timeout
  /** Resolves once the startup no longer brings any window to the front. */
  #startupDone: Promise<void>
  #finishStartup!: () => void

  constructor(private parts: ShellParts) {
    this.ended = new Promise(end => (this.#end = end))
    this.#startupDone = new Promise(settle => (this.#finishStartup = settle))
  }

  /** Opens both windows. Returns once the main window is open, even if it is still hidden. */
  async start() {
    const { platform } = this.parts
    void platform.ended.then(() => this.quit())
    await this.createSplashScreen().then(reportWindowVisible, error =>
      console.error('The splash screen could not be opened:', error.message),
    )
    const opened = this.openMainWindow()
    // If this listener were added earlier, an activation would open a second main window.
    platform.onActivate(() => this.activate())
    const before = platform.lastUserInput()
    this.#fallback = setTimeout(
      () => this.#fallBack(before).catch(console.error).finally(this.#finishStartup),
      SPLASH_FALLBACK,
    )
    await opened
  }

  async createSplashScreen() {
    const { platform, splashAddress } = this.parts
    const [area] = await platform.workAreas()
    const center = area && {
      x: Math.round(area.x + (area.width - SPLASH.width) / 2),
      y: Math.round(area.y + (area.height - SPLASH.height) / 2),
    }
    this.#splash = await platform.open({ url: splashAddress, ...SPLASH, ...center, splash: true })
  }

  async openMainWindow() {
    this.#main = this.createWindow()
    try {
      await this.#main
    } catch (error) {
      this.#main = null
      throw error
    }
  }

  async createWindow() {
    const { platform, settings, file, secrets, pageAddress } = this.parts
    const areas = await platform.workAreas()
    const { track, isMaximized, ...last } = windowStateKeeper('main', file, areas[0])
    const size = { width: Math.max(last.width, MIN_WIDTH), height: Math.max(last.height, MIN_HEIGHT) }
    await platform
      .setHeaders(headerRules(settings.webHost, pageAddress))
      .catch(error => console.error('The request headers could not be changed:', error))
    const window = await platform.open({
      ...placeWithin(areas, { ...last, ...size }),
      url: pageAddress,
      minWidth: MIN_WIDTH,
      minHeight: MIN_HEIGHT,
      hidden: true,
      bridges: { shellBridge: shellBridge(this, settings), ...(secrets && { shellSecrets: secrets }) },
    })
    this.#maximizeFirst = isMaximized
    track(window)
    window.on('link', address => this.openOutside(address))
    window.on('closed', () => {
      this.#main = null
      // Quit even if an error box is still open.
      if (process.platform !== 'darwin') this.quit()
    })
    window.on('blur', () => console.log('WINDOW BLURRED', Date.now()))
    window.on('focus', () => {
      console.log('WINDOW FOCUSED', Date.now())
      this.#hadFocus ||= window.isVisible
    })
    return window
  }

  async hideSplashScreen() {
    console.log('HIDE SPLASH SCREEN')
    // Keep the splash screen until the main window is open.
    const window = await this.#main
    const splash = this.#splash
    this.#splash = null
    await splash?.destroy()
    await window?.show({ focus: window.isVisible })
    if (!this.#maximizeFirst) return
    this.#maximizeFirst = false
    await window?.maximize()
  }

  /**
   * Shows the main window if the page hasn't done so. Focuses a window that is already visible, unless the user has
   * already focused it or used another program.
   */
  async #fallBack(before: ReturnType<Platform['lastUserInput']>) {
    const window = await this.#main
    const isAwaited = !this.#hadFocus && (await before) === (await this.parts.platform.lastUserInput())
    if (!window?.isVisible || isAwaited) await this.hideSplashScreen()
  }

  async refresh() {
    console.log('REFRESH WINDOW')
    await (await this.#main)?.reload()
  }

  async openOutside(address: string) {
    const { platform, pageAddress } = this.parts
    const safe = outsideAddress(address, new URL(pageAddress).origin)
    if (!safe)
      return console.error('An address was not opened: only web and email addresses can be opened in other programs.')
    try {
      await platform.openOutside(safe)
    } catch (error) {
      console.error(`${safe} could not be opened:`, error)
      await (await this.#main)?.showNotice(`No program was found to open ${safe}`)
    }
  }

  /** Brings the main window to the front, or opens it if there is none. */
  async activate() {
    if (!this.#main)
      return this.openMainWindow().catch(error => console.error('The window could not be opened:', error.message))
    const window = await this.#main
    // A hidden window is shown as soon as its page is ready.
    if (window.isVisible) await window.show({ focus: true })
  }

  /** Shows an error after the startup, since the main window would cover it before. */
  async showError(title: string, text: string) {
    await this.#startupDone
    await this.parts.platform.showError(title, text)
  }

  /** Returns false while a restart would discard unsaved input. */
  async canRestart() {
    const window = await this.#main
    return window ? window.canClose() : true
  }

  async quit() {
    clearTimeout(this.#fallback)
    await this.parts.platform.quit()
    this.#end()
  }
}
