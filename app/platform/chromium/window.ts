import { EventEmitter } from 'node:events'
import { placeWithin } from '../bounds.ts'
import type { Bounds, ShellWindow, WindowEvents, WindowOptions } from '../platform.ts'
import type { Session } from './devtools.ts'
import type { Extension } from './extension.ts'
import { showNotice } from './notice.ts'
import type { XServer } from './xServer.ts'

/**
 * Delay before new bounds are handled, in milliseconds. The browser reports them in bursts, with wrong ones in between.
 */
const BOUNDS_DELAY = 200

/** A window as the browser's extension API reports it. */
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
  /** ID of the page's main frame. */
  frameId: string
  extension: Extension
  /** The X server and the window's ID on it, if there is one. */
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
  readonly #minSize: { width: number; height: number }
  /** Device pixels per browser pixel. The X server uses device pixels. */
  #scale = 1
  #boundsTimer?: NodeJS.Timeout
  #isMinimized = false

  constructor(window: BrowserWindow, parts: WindowParts, options: WindowOptions) {
    super()
    this.id = window.id
    this.address = options.url
    const { x = window.left, y = window.top, width, height } = options
    this.bounds = { x, y, width, height }
    this.isVisible = !options.hidden
    this.#parts = parts
    this.#minSize = { width: options.minWidth ?? 0, height: options.minHeight ?? 0 }
  }

  async show({ focus }: { focus: boolean }) {
    const { page, onX, extension } = this.#parts
    if (!this.isVisible) {
      this.isVisible = true
      await onX?.server.show(onX.id, focus)
      if (!onX) await extension.call('windows.update', this.id, { state: 'normal' })
      // From now on, the page gets its actual visibility.
      await page.send('Emulation.setFocusEmulationEnabled', { enabled: false })
      // Window managers add the frame only when the window is shown.
      await this.#correctBounds({ isNew: true }).catch(() => {})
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

  async canClose() {
    const { result } = await this.#parts.page.send('Runtime.evaluate', {
      expression: `{
        const event = document.createEvent('BeforeUnloadEvent')
        event.initEvent('beforeunload', false, true)
        dispatchEvent(event) && !event.returnValue
      }`,
    })
    return result.value !== false
  }

  /** Emits `pagehide` in the page, so that it can save its data before it closes. */
  async emitPageHide() {
    await this.#parts.page.send('Runtime.evaluate', { expression: `dispatchEvent(new Event('pagehide'))` })
  }

  async showNotice(text: string) {
    const { page, frameId } = this.#parts
    await showNotice(page, frameId, text).catch(error => console.error(`A notice could not be shown: ${text}`, error))
  }

  async destroy() {
    await this.#parts.extension.call('windows.remove', this.id).catch(() => {})
  }

  /** Handles new bounds from the browser. */
  changed(window: BrowserWindow) {
    clearTimeout(this.#boundsTimer)
    const wasMinimized = this.#isMinimized
    this.#isMinimized = window.state === 'minimized'
    if (wasMinimized && !this.#isMinimized) this.#restoreKeyboardFocus().catch(() => {})
    if (!this.isVisible || this.#isMinimized || window.state === 'fullscreen') return
    this.#boundsTimer = setTimeout(() => this.#handleBounds(window), BOUNDS_DELAY)
  }

  async #handleBounds(window: BrowserWindow) {
    this.isMaximized = window.state === 'maximized'
    if (!this.isMaximized) {
      await this.#storeBounds(window)
      await this.#correctBounds().catch(() => {})
    }
    this.emit('bounds')
  }

  /**
   * Focuses the window again if it has the focus. Some window managers focus a window before they restore it, and then
   * the browser ignores the keyboard.
   */
  async #restoreKeyboardFocus() {
    const { extension, onX } = this.#parts
    if (await onX?.server.hasFocus(onX.id)) await extension.call('windows.update', this.id, { focused: true })
  }

  async #storeBounds({ left, top, width, height }: BrowserWindow) {
    const frame = await this.#frame()
    const reported: Bounds = { x: frame?.x ?? left, y: frame?.y ?? top, width, height }
    // Ignore rounding errors from the conversion between pixels: with them, a window would grow a little at each start.
    const rounding = this.#scale === 1 ? 0 : 2
    for (const side of ['x', 'y', 'width', 'height'] as const)
      if (Math.abs(reported[side] - this.bounds[side]) > rounding) this.bounds[side] = reported[side]
  }

  focusChanged(hasFocus: boolean) {
    if (hasFocus === this.hasFocus) return
    this.hasFocus = hasFocus
    this.emit(hasFocus ? 'focus' : 'blur')
  }

  /** Handles that the browser has closed the window. */
  removed() {
    clearTimeout(this.#boundsTimer)
    this.emit('closed')
  }

  async start({ url, x, y }: WindowOptions) {
    const { page, onX } = this.#parts
    const arrived = new Promise<{ unreachableUrl?: string }>(resolve =>
      page.on('Page.frameNavigated', ({ frame }) => {
        if (!frame.parentId && frame.url !== 'about:blank') resolve(frame)
      }),
    )
    await this.#measure()
    await this.#storeBounds(await this.#parts.extension.call('windows.get', this.id))
    // Replace the empty page, so that the user can't go back to it.
    await page.send('Runtime.evaluate', { expression: `location.replace(${JSON.stringify(url)})` })
    const { unreachableUrl } = await arrived
    if (unreachableUrl) console.error(`The page at ${unreachableUrl} could not be reached.`)
    // Before the window was hidden, the window manager may have moved it to make room for its title bar.
    const position = onX && !this.isVisible ? { x: x ?? this.bounds.x, y: y ?? this.bounds.y } : {}
    // The window is usable even if its size can't be changed.
    await this.#correctBounds({ isNew: true, position }).catch(() => {})
  }

  /**
   * Measures the frame and the scale while the page is still empty. Later it may be zoomed, which changes its inner
   * size.
   */
  async #measure() {
    const { result } = await this.#parts.page.send('Runtime.evaluate', {
      expression: '[outerWidth - innerWidth, outerHeight - innerHeight, devicePixelRatio]',
      returnByValue: true,
    })
    const [frameWidth, frameHeight, scale] = result.value
    this.#scale = scale
    this.#minSize.width += frameWidth
    this.#minSize.height += frameHeight
  }

  /** Returns the position of the window manager's frame and how much it adds to the window's size. */
  async #frame() {
    const { onX } = this.#parts
    const frame = await onX?.server.frame(onX.id).catch(() => undefined)
    if (!frame) return undefined
    const units = (pixels: number) => Math.round(pixels / this.#scale)
    return { x: units(frame.x), y: units(frame.y), width: units(frame.width), height: units(frame.height) }
  }

  /**
   * Enforces the minimum size of the page as far as the screen has room, since not every system does. Also moves a new
   * window completely into view.
   */
  async #correctBounds({ isNew = false, position = {} } = {}) {
    const { extension, onX } = this.#parts
    const frame = await this.#frame()
    const areas = (await extension.workAreas()).map(area => ({
      ...area,
      width: area.width - (frame?.width ?? 0),
      height: area.height - (frame?.height ?? 0),
    }))
    const minimum = placeWithin(areas, { ...this.bounds, ...this.#minSize })
    await onX?.server.setMinSize(onX.id, minimum.width * this.#scale, minimum.height * this.#scale)
    const { width, height } = this.bounds
    if (!isNew && width >= minimum.width && height >= minimum.height) return
    const size = { width: Math.max(width, minimum.width), height: Math.max(height, minimum.height) }
    const place = placeWithin(areas, { ...this.bounds, ...position, ...size })
    if (Object.entries(place).every(([side, value]) => this.bounds[side as keyof Bounds] === value)) return
    Object.assign(this.bounds, place)
    const { x: left, y: top, ...newSize } = place
    await extension.call('windows.update', this.id, { left, top, ...newSize })
  }
}
