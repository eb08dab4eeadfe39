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

export interface WindowParts {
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
      onX?.server.show(onX.id, focus)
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

  async destroy() {
    await this.#parts.extension.call('windows.remove', this.id).catch(() => {})
  }

  /** The browser told of new bounds. */
  changed(window: BrowserWindow) {
    clearTimeout(this.#resting)
    if (!this.isVisible || window.state === 'minimized') return
    this.#resting = setTimeout(() => this.#rest(window), REST)
  }

  async #rest({ left, top, width, height, state }: BrowserWindow) {
    const { onX } = this.#parts
    const position = await onX?.server.position(onX.id).catch(() => undefined)
    this.isMaximized = state !== 'normal'
    if (!this.isMaximized) this.bounds = { x: left, y: top, ...position, width, height }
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

  /** Sees to it that the page never gets smaller than asked, whatever the frame around it takes. */
  async start() {
    if (!this.#least.width && !this.#least.height) return
    const { page, onX, extension } = this.#parts
    const { result } = await page.send('Runtime.evaluate', {
      expression: '[outerWidth - innerWidth, outerHeight - innerHeight]',
      returnByValue: true,
    })
    const [frameWidth, frameHeight] = result.value
    const width = this.#least.width + frameWidth
    const height = this.#least.height + frameHeight
    onX?.server.setLeastSize(onX.id, width, height)
    const { bounds } = this
    if (bounds.width >= width && bounds.height >= height) return
    bounds.width = Math.max(bounds.width, width)
    bounds.height = Math.max(bounds.height, height)
    await extension.call('windows.update', this.id, { width: bounds.width, height: bounds.height })
  }
}
