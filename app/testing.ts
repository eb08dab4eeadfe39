import { EventEmitter } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Bounds, HeaderRules, Platform, ShellWindow, WindowEvents, WindowOptions } from './platform/platform.ts'
import { SettingsFile } from './settingsFile.ts'

export const DISPLAY: Bounds = { x: 0, y: 0, width: 1920, height: 1080 }

export const newSettingsFile = () =>
  new SettingsFile(join(mkdtempSync(join(tmpdir(), 'mirevo-shell-')), 'settings.json'))

/** A window without a display. Tests move it as a user would. */
class FakeWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  isVisible: boolean
  isMaximized = false
  isOpen = true
  bounds: Bounds
  shown: { focus: boolean }[] = []
  reloads = 0
  notices: string[] = []

  constructor(readonly options: WindowOptions) {
    super()
    this.isVisible = !options.hidden
    const { x = 0, y = 0, width, height } = options
    this.bounds = { x, y, width, height }
  }
  get address() {
    return this.options.url
  }
  async show(options: { focus: boolean }) {
    this.shown.push(options)
    this.isVisible = true
    this.emit('bounds')
  }
  async maximize() {
    this.isMaximized = true
    this.emit('bounds')
  }
  async reload() {
    this.reloads++
  }
  async canClose() {
    return true
  }
  async showNotice(text: string) {
    this.notices.push(text)
  }
  async destroy() {
    this.isOpen = false
    this.emit('closed')
  }
  move(bounds: Partial<Bounds>) {
    Object.assign(this.bounds, bounds)
    this.emit('bounds')
  }
}

export class FakePlatform implements Platform {
  windows: FakeWindow[] = []
  headers?: HeaderRules
  outside: string[] = []
  hasQuit = false
  userInput = 'before'
  activate = () => {}
  end = () => {}
  ended = new Promise<void>(end => (this.end = end))

  constructor(readonly areas = [DISPLAY]) {}

  workAreas = async () => this.areas
  lastUserInput = async () => this.userInput
  async open(options: WindowOptions) {
    const window = new FakeWindow(options)
    this.windows.push(window)
    return window
  }
  async setHeaders(rules: HeaderRules) {
    this.headers = rules
  }
  async openOutside(address: string) {
    this.outside.push(address)
  }
  async showNotification() {}
  async showError() {}
  async quit() {
    this.hasQuit = true
  }
  onActivate(listener: () => void) {
    this.activate = listener
  }
}
