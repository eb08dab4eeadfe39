import { spawn } from 'node:child_process'
import { mkdir, readFile } from 'node:fs/promises'
import { setTimeout as pause } from 'node:timers/promises'
import { findChromium } from './findChromium.mjs'
import {
  type HeaderRules,
  NoWindows,
  type OpenPlatform,
  type Platform,
  type PlatformOptions,
  type WindowOptions,
} from '../platform.ts'
import type { Session } from './devtools.ts'
import { errorBoxFolder, showErrorBox } from './errorBox.ts'
import { Extension } from './extension.ts'
import { headerRule } from './headerRule.ts'
import { type Browser, launch } from './launch.ts'
import { preparePage } from './page.ts'
import { noteLock, renameLock } from './profileLock.ts'
import { notifyRunningInstance, watchForStarts } from './singleInstance.ts'
import { type BrowserWindow, ChromiumWindow } from './window.ts'
import { connectXServer, type XServer } from './xServer.ts'

export const openChromium: OpenPlatform = async options => {
  const program = options.program ?? findChromium()
  if (!program) throw new NoWindows('No Chromium, Chrome or Edge was found. Install one, or set CHROMIUM to its path.')
  const xServer = await connectXServer()
  if (!xServer && process.platform === 'linux') throw new NoWindows('No display was found.')
  await mkdir(options.profile, { recursive: true })

  const browser = await start(program, options.profile, !!xServer)
  if (!browser) {
    xServer?.close()
    return null
  }
  const extension = await Extension.load(browser.devTools, options.profile)
  const platform = new Chromium(options, browser, extension, xServer)
  await platform.start()
  return platform
}

/** Maximum time to wait until a running program responds or has ended, in milliseconds. */
const RUNNING_PROGRAM_TIMEOUT = 15_000

/** Starts the browser. Returns null if the program is already running and has been notified of this start. */
async function start(
  program: string,
  profile: string,
  onX11: boolean,
  deadline = Date.now() + RUNNING_PROGRAM_TIMEOUT,
): Promise<Browser | null> {
  // If this fails, the browser may ask the user about the lock, but it can still start.
  await renameLock(profile).catch(() => {})
  const browser = launch(program, profile, { onX11 })
  const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }
  const isRunning = await browser.devTools.browser.send('Target.setAutoAttach', attach).then(
    () => true,
    () => false,
  )
  if (isRunning) {
    await noteLock(profile).catch(() => {})
    return browser
  }
  // The browser exits immediately if another one uses its profile, which may belong to a program that was just killed.
  if ((await browser.exit) !== 0) throw new NoWindows(`${program} could not be started.`)
  if (await notifyRunningInstance(profile)) return null
  if (Date.now() > deadline) throw new NoWindows('The program is already running, but does not respond. End it first.')
  return start(program, profile, onX11, deadline)
}

/**
 * Delay before a change of focus is handled, in milliseconds. While the focus moves between two windows, the browser
 * also reports that no window has it, sometimes late.
 */
const FOCUS_DELAY = 100

/** Maximum time to wait for the address of a new window, in milliseconds. */
const ADDRESS_TIMEOUT = 1000

/** Maximum time to wait for the pages and for the browser when quitting, in milliseconds, since either may hang. */
const PAGE_HIDE_TIMEOUT = 1000
const EXIT_TIMEOUT = 5000

/** Browser prompts that are turned off: to save a password, an address or a card. */
const BROWSER_PROMPTS = ['passwordSavingEnabled', 'autofillAddressEnabled', 'autofillCreditCardEnabled']

/** Permissions that let a page connect to servers on this machine. */
const LOCAL_SERVERS = ['localNetworkAccess', 'loopbackNetwork']

/** A changed download, as the extension API reports it. */
interface DownloadChange {
  id: number
  state?: { current: 'in_progress' | 'interrupted' | 'complete' }
  error?: { current: string }
}

const NOT_SAVED: Record<string, string> = {
  FILE_NO_SPACE: 'the disk is full.',
  FILE_ACCESS_DENIED: 'its folder is not writable.',
}

/** Time after which opening an address counts as successful, in milliseconds. */
const OPENING_TIMEOUT = 10_000

interface NewPage {
  page: Session
  id: string
}

class Chromium implements Platform {
  readonly ended: Promise<unknown>
  readonly #options: PlatformOptions
  readonly #browser: Browser
  readonly #extension: Extension
  readonly #xServer: XServer | undefined
  readonly #windows = new Map<number, ChromiumWindow>()
  readonly #activationListeners: (() => void)[] = []
  /** Settles when the latest window is open. Windows open one at a time, so that each is matched with its own page. */
  #opening: Promise<unknown> = Promise.resolve()
  #focusTimer?: NodeJS.Timeout
  #expected?: (page: NewPage) => void

  constructor(options: PlatformOptions, browser: Browser, extension: Extension, xServer: XServer | undefined) {
    const { pages } = options
    this.#options = { ...options, pages: { ...pages, folders: [...pages.folders, errorBoxFolder] } }
    this.#browser = browser
    this.ended = browser.exit
    this.#extension = extension
    this.#xServer = xServer
    const { devTools } = browser
    devTools.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) =>
      this.#attached(devTools.session(sessionId), targetInfo),
    )
    extension.on('windows.onBoundsChanged', (window: BrowserWindow) => this.#windows.get(window.id)?.changed(window))
    extension.on('windows.onRemoved', (id: number) => this.#removed(id))
    extension.on('windows.onFocusChanged', () => this.#focusMoves())
    extension.on('downloads.onChanged', change => void this.#showDownloadNotice(change).catch(console.error))
    devTools.closed.then(() => {
      xServer?.close()
      for (const id of this.#windows.keys()) this.#removed(id)
    })
  }

  async start() {
    const { profile, pages, localHosts } = this.#options
    const stopWatching = await watchForStarts(profile, () => this.#activate())
    this.#browser.devTools.closed.then(stopWatching)
    await Promise.all(
      BROWSER_PROMPTS.map(name => this.#extension.call(`privacy.services.${name}.set`, { value: false })),
    )
    // The browser's own notice about downloads is empty in a window without a toolbar.
    await this.#extension.call('downloads.setUiOptions', { enabled: false })
    // All other permissions are denied without a prompt.
    const permissions = ['clipboardSanitizedWrite', ...(localHosts.length ? LOCAL_SERVERS : [])]
    const grant = { origin: pages.origin, permissions }
    // Browsers that don't know all of these permissions reject the call, but allow these actions anyway.
    await this.#browser.devTools.browser.send('Browser.grantPermissions', grant).catch(() => {})
  }

  open(options: WindowOptions) {
    const window = this.#opening.then(() => this.#open(options))
    this.#opening = window.catch(() => {})
    return window
  }

  async #open(options: WindowOptions) {
    const newPage = new Promise<NewPage>(resolve => (this.#expected = resolve))
    const xWindow = this.#xServer?.nextWindow(this.#browser.processId).then(id => {
      if (options.hidden) this.#xServer!.hide(id)
      if (options.splash) this.#xServer!.makeSplash(id)
      return id
    })
    const create = (bounds: object): Promise<BrowserWindow> =>
      this.#extension.call('windows.create', {
        // Open the window empty and load the address later: the page must not start before its scripts are in place.
        url: 'about:blank',
        type: 'popup',
        focused: !options.hidden && !options.splash,
        ...bounds,
      })
    const { x: left, y: top, width, height } = options
    // If the browser rejects these bounds, open the window with default bounds.
    const created = await create({ left, top, width, height }).catch(() => create({}))
    const { page, id } = await newPage
    const onX = xWindow && { server: this.#xServer!, id: await xWindow }
    const window = new ChromiumWindow(created, { page, frameId: id, extension: this.#extension, onX }, options)
    this.#windows.set(window.id, window)
    // The browser doesn't always report when another program takes the focus.
    onX?.server.onFocusChange(onX.id, () => this.#focusMoves())
    if (options.hidden && !onX) await this.#extension.call('windows.update', window.id, { state: 'minimized' })
    await preparePage(page, id, window, options, this.#options)
    await window.start(options)
    return window
  }

  #attached(page: Session, target: Record<string, any>) {
    if (target.type !== 'page') {
      void page.send('Runtime.runIfWaitingForDebugger').catch(() => {})
    } else if (this.#expected && !target.openerId) {
      this.#expected({ page, id: target.targetId })
      this.#expected = undefined
    } else {
      // If the program is running without any window, a click on its icon makes the browser open one of its own.
      const isActivation = !this.#windows.size
      void this.#closePopup(page, target.targetId)
        .then(() => isActivation && this.#activate())
        .catch(() => {})
    }
  }

  /**
   * Closes a window that a page has opened anyway, for example from a cross-site frame, and reports its address as a
   * link.
   */
  async #closePopup(page: Session, targetId: string) {
    const { browser } = this.#browser.devTools
    // The browser emits this event before the server responds, which may take long or never happen.
    const address = new Promise<string>(resolve =>
      page.on('Page.frameStartedNavigating', ({ url }) => url !== 'about:blank' && resolve(url)),
    )
    page.send('Page.enable').catch(() => {})
    // If this call is in time, the page's request is paused and never sent.
    page.send('Fetch.enable').catch(() => {})
    page.send('Runtime.runIfWaitingForDebugger').catch(() => {})
    const wanted = await Promise.race([address, pause(ADDRESS_TIMEOUT)])
    await browser.send('Target.closeTarget', { targetId })
    if (wanted) this.#focusedWindow()?.emit('link', wanted)
  }

  #activate() {
    for (const listener of this.#activationListeners) listener()
  }

  #focusedWindow() {
    const windows = [...this.#windows.values()]
    return windows.find(window => window.hasFocus) ?? windows[0]
  }

  /** Shows a notice when a download has finished or failed. */
  async #showDownloadNotice({ id, state, error }: DownloadChange) {
    if (state?.current === 'complete') {
      const [{ filename }] = await this.#extension.call('downloads.search', { id })
      await this.#focusedWindow()?.showNotice(`Saved as ${filename}`)
    } else if (state?.current === 'interrupted' && error?.current !== 'USER_CANCELED')
      await this.#focusedWindow()?.showNotice(
        `The file was not saved: ${NOT_SAVED[error?.current ?? ''] ?? 'something went wrong.'}`,
      )
  }

  #focusMoves() {
    clearTimeout(this.#focusTimer)
    this.#focusTimer = setTimeout(() => this.#focusChanged(), FOCUS_DELAY)
  }

  async #focusChanged() {
    const windows: BrowserWindow[] = await this.#extension.call('windows.getAll').catch(() => [])
    for (const { id, focused } of windows) this.#windows.get(id)?.focusChanged(focused)
  }

  #removed(id: number) {
    const window = this.#windows.get(id)
    if (!window) return
    this.#windows.delete(id)
    window.removed()
  }

  workAreas() {
    return this.#extension.workAreas()
  }

  async lastUserInput() {
    return this.#xServer?.lastUserInput()
  }

  async setHeaders(rules: HeaderRules) {
    await this.#extension.call('declarativeNetRequest.updateSessionRules', {
      removeRuleIds: [1],
      addRules: [headerRule(1, rules)],
    })
  }

  openOutside(address: string) {
    // For an address with a query, Windows' `explorer.exe` would open a folder.
    const onWindows = ['rundll32.exe', 'url.dll,FileProtocolHandler']
    const [program, ...args] = { darwin: ['open'], win32: onWindows }[process.platform as string] ?? ['xdg-open']
    return new Promise<void>((resolve, reject) => {
      const child = spawn(program!, [...args, address], { stdio: 'ignore', detached: true })
      child.on('error', reject)
      // On Windows, the exit code doesn't show whether it failed.
      child.on('exit', code =>
        code && process.platform !== 'win32' ? reject(new Error(`${program}: ${code}`)) : resolve(),
      )
      child.unref()
      // On some systems, the command runs until the browser exits, which isn't a failure.
      setTimeout(resolve, OPENING_TIMEOUT).unref()
    })
  }

  async showNotification(title: string, message: string) {
    const iconUrl = `data:image/png;base64,${await readFile(this.#options.icon, 'base64')}`
    await this.#extension.call('notifications.create', { type: 'basic', iconUrl, title, message })
  }

  showError(title: string, text: string) {
    return showErrorBox(this, this.#options.pages.origin, title, text)
  }

  async quit() {
    // When the browser closes, its pages have no time to save drafts. Notify them first.
    const notified = Promise.allSettled([...this.#windows.values()].map(window => window.emitPageHide()))
    await Promise.race([notified, pause(PAGE_HIDE_TIMEOUT)])
    this.#browser.devTools.browser.send('Browser.close').catch(() => {})
    await Promise.race([this.#browser.exit, pause(EXIT_TIMEOUT)])
  }

  onActivate(listener: () => void) {
    this.#activationListeners.push(listener)
  }
}
