import { EventEmitter } from 'node:events'
import { placeWithin } from '../bounds.ts'
import type { Bounds, ShellWindow, WindowEvents, WindowOptions } from '../platform.ts'
import type { Session } from './devtools.ts'
import type { Extension } from './extension.ts'
import { showNotice } from './notice.ts'
import type { XServer } from './xServer.ts'

/** Moves and sizes come in bursts, with wrong ones between. */
const REST = 200

/** A window as the browser's extension interface tells of it. */
export interface BrowserWindow {
  id: number
  left: number
  top: number
  width: number
  height: number
  focused: boolean
  state: 'normal' | 'minimized' | 'maximized' | 'fullscreen'
}

interface WindowParts {
  page: Session
  /** The page's outermost frame. */
  frameId: string
  extension: Extension
  /** The window's place on the X server, where there is one. */
  onX?: { server: XServer; id: number }
}

export class ChromiumWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  isVisible: boolean
  isMaximized = false
  hasFocus = false
  bounds: Bounds
  address: string
  readonly id: number
  readonly #parts: WindowParts
  readonly #least: { width: number; height: number }
  /** The X server counts in pixels; the browser in units of so many. */
  #scale = 1
  #resting?: NodeJS.Timeout
  #isMinimized = false

  constructor(window: BrowserWindow, parts: WindowParts, options: WindowOptions) {
    super()
    this.id = window.id
    this.address = options.url
    const { x = window.left, y = window.top, width, height } = options
    this.bounds = { x, y, width, height }
    this.isVisible = !options.hidden
    this.#parts = parts
    this.#least = { width: options.minWidth ?? 0, height: options.minHeight ?? 0 }
  }

  async show({ focus }: { focus: boolean }) {
    const { page, onX, extension } = this.#parts
    if (!this.isVisible) {
      this.isVisible = true
      await onX?.server.show(onX.id, focus)
      if (!onX) await extension.call('windows.update', this.id, { state: 'normal' })
      // From now on the page is told the truth about whether it is seen.
      await page.send('Emulation.setFocusEmulationEnabled', { enabled: false })
      // A window manager gives a window its frame only when it is shown.
      await this.#fit({ isNew: true }).catch(() => {})
      if (this.isMaximized) await this.maximize()
    }
    if (focus) await extension.call('windows.update', this.id, { focused: true })
  }

  async maximize() {
    this.isMaximized = true
    if (this.isVisible) await this.#parts.extension.call('windows.update', this.id, { state: 'maximized' })
  }

  async reload() {
    await this.#parts.page.send('Page.reload')
  }

  async mayLeave() {
    const { result } = await this.#parts.page.send('Runtime.evaluate', {
      expression: `{
        const event = document.createEvent('BeforeUnloadEvent')
        event.initEvent('beforeunload', false, true)
        dispatchEvent(event) && !event.returnValue
      }`,
    })
    return result.value !== false
  }

  /** Lets the page do what it does before it goes. */
  async tellLeaving() {
    await this.#parts.page.send('Runtime.evaluate', { expression: `dispatchEvent(new Event('pagehide'))` })
  }

  async tell(text: string) {
    const { page, frameId } = this.#parts
    await showNotice(page, frameId, text).catch(error => console.error(`Not shown: ${text}`, error))
  }

  async destroy() {
    await this.#parts.extension.call('windows.remove', this.id).catch(() => {})
  }

  /** The browser told of new bounds. */
  changed(window: BrowserWindow) {
    clearTimeout(this.#resting)
    const wasMinimized = this.#isMinimized
    this.#isMinimized = window.state === 'minimized'
    if (wasMinimized && !this.#isMinimized) this.#takeKeys().catch(() => {})
    if (!this.isVisible || this.#isMinimized || window.state === 'fullscreen') return
    this.#resting = setTimeout(() => this.#rest(window), REST)
  }

  async #rest(window: BrowserWindow) {
    this.isMaximized = window.state === 'maximized'
    if (!this.isMaximized) {
      await this.#notice(window)
      await this.#fit().catch(() => {})
    }
    this.emit('bounds')
  }

  /** Some window managers give a window the focus before they restore it. The browser misses that, and takes no keys. */
  async #takeKeys() {
    const { extension, onX } = this.#parts
    if (await onX?.server.hasFocus(onX.id)) await extension.call('windows.update', this.id, { focused: true })
  }

  async #notice({ left, top, width, height }: BrowserWindow) {
    const frame = await this.#frame()
    const told: Bounds = { x: frame?.x ?? left, y: frame?.y ?? top, width, height }
    // Turned from units into whole pixels and back, a window would grow a little at each start.
    const rounding = this.#scale === 1 ? 0 : 2
    for (const side of ['x', 'y', 'width', 'height'] as const)
      if (Math.abs(told[side] - this.bounds[side]) > rounding) this.bounds[side] = told[side]
  }

  focusChanged(hasFocus: boolean) {
    if (hasFocus === this.hasFocus) return
    this.hasFocus = hasFocus
    this.emit(hasFocus ? 'focus' : 'blur')
  }

  /** The browser told that it is gone. */
  removed() {
    clearTimeout(this.#resting)
    this.emit('closed')
  }

  async start(url: string) {
    const { page } = this.#parts
    const arrived = new Promise<{ unreachableUrl?: string }>(resolve =>
      page.on('Page.frameNavigated', ({ frame }) => {
        if (!frame.parentId && frame.url !== 'about:blank') resolve(frame)
      }),
    )
    await this.#measure()
    await this.#notice(await this.#parts.extension.call('windows.get', this.id))
    // In place of the empty page, so that nobody goes back to it.
    await page.send('Runtime.evaluate', { expression: `location.replace(${JSON.stringify(url)})` })
    const { unreachableUrl } = await arrived
    if (unreachableUrl) console.error(`The page at ${unreachableUrl} doesn't answer.`)
    // The window is there, whatever its size.
    await this.#fit({ isNew: true }).catch(() => {})
  }

  /** While the page is still empty: later it may be zoomed, and its inner size then says nothing of the frame. */
  async #measure() {
    const { result } = await this.#parts.page.send('Runtime.evaluate', {
      expression: '[outerWidth - innerWidth, outerHeight - innerHeight, devicePixelRatio]',
      returnByValue: true,
    })
    const [frameWidth, frameHeight, scale] = result.value
    this.#scale = scale
    this.#least.width += frameWidth
    this.#least.height += frameHeight
  }

  /** Where the frame is that a window manager gave the window, and what it adds to its size. */
  async #frame() {
    const { onX } = this.#parts
    const frame = await onX?.server.frame(onX.id).catch(() => undefined)
    if (!frame) return undefined
    const units = (pixels: number) => Math.round(pixels / this.#scale)
    return { x: units(frame.x), y: units(frame.y), width: units(frame.width), height: units(frame.height) }
  }

  /**
   * Keeps the page no smaller than asked, as far as the screen has room: not every system does. A new window is also
   * brought wholly into view.
   */
  async #fit({ isNew = false } = {}) {
    const { extension, onX } = this.#parts
    const frame = await this.#frame()
    const areas = (await extension.workAreas()).map(area => ({
      ...area,
      width: area.width - (frame?.width ?? 0),
      height: area.height - (frame?.height ?? 0),
    }))
    const least = placeWithin(areas, { ...this.bounds, ...this.#least })
    await onX?.server.setLeastSize(onX.id, least.width * this.#scale, least.height * this.#scale)
    const { width, height } = this.bounds
    if (!isNew && width >= least.width && height >= least.height) return
    const size = { width: Math.max(width, least.width), height: Math.max(height, least.height) }
    const place = placeWithin(areas, { ...this.bounds, ...size })
    if (Object.entries(place).every(([side, value]) => this.bounds[side as keyof Bounds] === value)) return
    Object.assign(this.bounds, place)
    const { x: left, y: top, ...newSize } = place
    await extension.call('windows.update', this.id, { left, top, ...newSize })
  }
}
