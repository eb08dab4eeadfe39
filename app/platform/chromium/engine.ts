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
import { callRunning, hearStarts } from './secondStart.ts'
import { type BrowserWindow, ChromiumWindow } from './window.ts'
import { connectXServer, type XServer } from './xServer.ts'

export const openChromium: OpenPlatform = async options => {
  const program = options.program ?? findChromium()
  if (!program) throw new NoWindows('There is no Chromium, Chrome or Edge here.')
  const xServer = await connectXServer()
  if (!xServer && process.platform === 'linux') throw new NoWindows('There is no display here.')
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

/** Answers null when the program runs already, and has heard of this start. */
async function start(program: string, profile: string, onX11: boolean): Promise<Browser | null> {
  // A lock that keeps its old name may make the browser ask about it, which is no reason not to start.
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
  // A browser leaves at once when another has its profile, which may be that of a program just killed.
  if ((await browser.exit) !== 0) throw new NoWindows(`${program} doesn't start.`)
  return (await callRunning(profile)) ? null : start(program, profile, onX11)
}

/** When the focus moves from one window to another, the browser also tells that none has it, at times too late. */
const FOCUS_REST = 100

/** A window that has no address by then leads nowhere. */
const ADDRESS_WAIT = 1000

/** Neither a page that hangs nor a browser that does keeps the program from ending. */
const LEAVING_TIME = 1000
const ENDING_TIME = 5000

/** What a browser offers over the page, and a program of its own doesn't: to save a password, an address or a card. */
const OFFERS = ['passwordSavingEnabled', 'autofillAddressEnabled', 'autofillCreditCardEnabled']

/** Lets a page reach servers on this machine. */
const LOCAL_SERVERS = ['localNetworkAccess', 'loopbackNetwork']

/** What the extension interface tells of a saved file. */
interface DownloadChange {
  id: number
  state?: { current: 'in_progress' | 'interrupted' | 'complete' }
  error?: { current: string }
}

const NOT_SAVED: Record<string, string> = {
  FILE_NO_SPACE: 'the disk is full.',
  FILE_ACCESS_DENIED: 'its folder can’t be written to.',
}

/** A system that can't open an address says so by then. */
const OPENING_TIME = 10_000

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
  readonly #activated: (() => void)[] = []
  /** Windows open one after the other, so that each finds its own page. */
  #opening: Promise<unknown> = Promise.resolve()
  #focusRests?: NodeJS.Timeout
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
    extension.on('downloads.onChanged', change => void this.#tellOfFile(change).catch(console.error))
    devTools.closed.then(() => {
      xServer?.close()
      for (const id of this.#windows.keys()) this.#removed(id)
    })
  }

  async start() {
    const { profile, pages, localHosts } = this.#options
    const deafen = await hearStarts(profile, () => this.#activate())
    this.#browser.devTools.closed.then(deafen)
    await Promise.all(OFFERS.map(name => this.#extension.call(`privacy.services.${name}.set`, { value: false })))
    // The browser's own bubble for saved files shows nothing in a window without a toolbar.
    await this.#extension.call('downloads.setUiOptions', { enabled: false })
    // What isn't named here is refused without a question.
    const permissions = ['clipboardSanitizedWrite', ...(localHosts.length ? LOCAL_SERVERS : [])]
    const grant = { origin: pages.origin, permissions }
    // A browser that doesn't know all of them lets pages do these things anyway.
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
        // A window opens empty and gets its address later: the page must not begin before its scripts are in place.
        url: 'about:blank',
        type: 'popup',
        focused: !options.hidden && !options.splash,
        ...bounds,
      })
    const { x: left, y: top, width, height } = options
    // Any window is better than none where the browser refuses this place.
    const created = await create({ left, top, width, height }).catch(() => create({}))
    const { page, id } = await newPage
    const onX = xWindow && { server: this.#xServer!, id: await xWindow }
    const window = new ChromiumWindow(created, { page, frameId: id, extension: this.#extension, onX }, options)
    this.#windows.set(window.id, window)
    // When another program takes the focus, the browser may keep silent.
    onX?.server.hearFocus(onX.id, () => this.#focusMoves())
    if (options.hidden && !onX) await this.#extension.call('windows.update', window.id, { state: 'minimized' })
    await preparePage(page, id, window, options, this.#options)
    await window.start(options.url)
    return window
  }

  #attached(page: Session, target: Record<string, any>) {
    if (target.type !== 'page') {
      void page.send('Runtime.runIfWaitingForDebugger').catch(() => {})
    } else if (this.#expected && !target.openerId) {
      this.#expected({ page, id: target.targetId })
      this.#expected = undefined
    } else {
      // Where the program outlives its windows, a click on its icon brings one of the browser's own.
      const isCalled = !this.#windows.size
      void this.#refuse(page, target.targetId)
        .then(() => isCalled && this.#activate())
        .catch(() => {})
    }
  }

  /** A page opened a window after all, as from a frame of another site: it closes once it has told where it leads. */
  async #refuse(page: Session, targetId: string) {
    const { browser } = this.#browser.devTools
    // The browser says so before a server answers, which may take long or never happen.
    const address = new Promise<string>(resolve =>
      page.on('Page.frameStartedNavigating', ({ url }) => url !== 'about:blank' && resolve(url)),
    )
    page.send('Page.enable').catch(() => {})
    // Where this call comes in time, the request of the page is held back, and never made.
    page.send('Fetch.enable').catch(() => {})
    page.send('Runtime.runIfWaitingForDebugger').catch(() => {})
    const wanted = await Promise.race([address, pause(ADDRESS_WAIT)])
    await browser.send('Target.closeTarget', { targetId })
    if (wanted) this.#inUse()?.emit('link', wanted)
  }

  #activate() {
    for (const listener of this.#activated) listener()
  }

  #inUse() {
    const windows = [...this.#windows.values()]
    return windows.find(window => window.hasFocus) ?? windows[0]
  }

  /** A file that somebody saves has arrived, or won't. */
  async #tellOfFile({ id, state, error }: DownloadChange) {
    if (state?.current === 'complete') {
      const [{ filename }] = await this.#extension.call('downloads.search', { id })
      await this.#inUse()?.tell(`Saved as ${filename}`)
    } else if (state?.current === 'interrupted' && error?.current !== 'USER_CANCELED')
      await this.#inUse()?.tell(`The file was not saved: ${NOT_SAVED[error?.current ?? ''] ?? 'something went wrong.'}`)
  }

  #focusMoves() {
    clearTimeout(this.#focusRests)
    this.#focusRests = setTimeout(() => this.#focusChanged(), FOCUS_REST)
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

  async lastUse() {
    return this.#xServer?.lastUse()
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
      // On Windows, the exit code says nothing.
      child.on('exit', code =>
        code && process.platform !== 'win32' ? reject(new Error(`${program}: ${code}`)) : resolve(),
      )
      child.unref()
      // Some systems wait for the browser's own end, which is no failure to open.
      setTimeout(resolve, OPENING_TIME).unref()
    })
  }

  async showNotice(title: string, message: string) {
    const iconUrl = `data:image/png;base64,${await readFile(this.#options.icon, 'base64')}`
    await this.#extension.call('notifications.create', { type: 'basic', iconUrl, title, message })
  }

  showError(title: string, text: string) {
    return showErrorBox(this, this.#options.pages.origin, title, text)
  }

  async quit() {
    // A browser that is told to leave gives its pages no time to keep what was typed in them.
    const told = Promise.allSettled([...this.#windows.values()].map(window => window.tellLeaving()))
    await Promise.race([told, pause(LEAVING_TIME)])
    this.#browser.devTools.browser.send('Browser.close').catch(() => {})
    await Promise.race([this.#browser.exit, pause(ENDING_TIME)])
  }

  onActivate(listener: () => void) {
    this.#activated.push(listener)
  }
}
