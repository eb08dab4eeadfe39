import { EventEmitter } from 'node:events'
import type { Bounds, ShellWindow, WindowEvents, WindowOptions } from '../platform.ts'
import type { Session } from './devtools.ts'
import type { Extension } from './extension.ts'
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
  #resting?: NodeJS.Timeout

  constructor(window: BrowserWindow, parts: WindowParts, options: WindowOptions) {
    super()
    this.id = window.id
    this.address = options.url
    this.bounds = { x: window.left, y: window.top, width: window.width, height: window.height }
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

  async destroy() {
    await this.#parts.extension.call('windows.remove', this.id).catch(() => {})
  }

  /** The browser told of new bounds. */
  changed(window: BrowserWindow) {
    clearTimeout(this.#resting)
    if (!this.isVisible || window.state === 'minimized' || window.state === 'fullscreen') return
    this.#resting = setTimeout(() => this.#rest(window), REST)
  }

  async #rest({ left, top, width, height, state }: BrowserWindow) {
    const { onX } = this.#parts
    const position = await onX?.server.position(onX.id).catch(() => undefined)
    this.isMaximized = state === 'maximized'
    if (!this.isMaximized) {
      this.bounds = { x: left, y: top, ...position, width, height }
      await this.#widen().catch(() => {})
    }
    this.emit('bounds')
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
    // In place of the empty page, so that nobody goes back to it.
    await page.send('Runtime.evaluate', { expression: `location.replace(${JSON.stringify(url)})` })
    const { unreachableUrl } = await arrived
    if (unreachableUrl) console.error(`The page at ${unreachableUrl} doesn't answer.`)
    if (this.#least.width || this.#least.height) await this.#keepLeastSize()
  }

  /** Sees to it that the page never gets smaller than asked, whatever the frame around it takes. */
  async #keepLeastSize() {
    const { page, onX } = this.#parts
    const { result } = await page.send('Runtime.evaluate', {
      expression: '[outerWidth - innerWidth, outerHeight - innerHeight]',
      returnByValue: true,
    })
    const [frameWidth, frameHeight] = result.value
    this.#least.width += frameWidth
    this.#least.height += frameHeight
    onX?.server.setLeastSize(onX.id, this.#least.width, this.#least.height)
    await this.#widen()
  }

  /** Not every system keeps to a least size. */
  async #widen() {
    const width = Math.max(this.bounds.width, this.#least.width)
    const height = Math.max(this.bounds.height, this.#least.height)
    if (width === this.bounds.width && height === this.bounds.height) return
    Object.assign(this.bounds, { width, height })
    await this.#parts.extension.call('windows.update', this.id, { width, height })
  }
}
