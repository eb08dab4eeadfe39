import type { Place } from './platform/bounds.ts'
import type { Bounds, ShellWindow } from './platform/platform.ts'
import type { SettingsFile } from './settingsFile.ts'

interface WindowState extends Place {
  isMaximized: boolean
}

/** Returns a window's bounds from the last run, and a function that saves new ones. `area` is the primary display's. */
export function windowStateKeeper(name: string, file: SettingsFile, area?: Bounds) {
  const key = `windowState.${name}`
  const state = readState(file.get(key)) ?? halfOf(area)

  /**
   * Saves the window's bounds whenever they change. Ignores changes until the window is visible, since the user hasn't
   * placed it before.
   */
  function track(window: ShellWindow) {
    let wasSeen = false
    const save = () => {
      wasSeen ||= window.isVisible
      if (!wasSeen) return
      if (!window.isMaximized) Object.assign(state, window.bounds)
      state.isMaximized = window.isMaximized
      try {
        file.set(key, state)
      } catch (error) {
        // For example, the disk is full. The window works anyway.
        console.error(`The window's position could not be saved: ${(error as Error).message}`)
      }
    }
    window.on('bounds', save)
    window.on('closed', save)
  }
  return { ...state, track }
}

function readState(kept: unknown): WindowState | null {
  const { x, y, width, height, isMaximized } = (kept ?? {}) as Partial<WindowState>
  if (!isNumber(width) || !isNumber(height)) return null
  const position = isNumber(x) && isNumber(y) ? { x, y } : {}
  return { ...position, width, height, isMaximized: isMaximized === true }
}

const isNumber = (value: unknown): value is number => Number.isFinite(value)

const halfOf = (area?: Bounds): WindowState => ({
  width: Math.round((area?.width ?? 0) / 2),
  height: Math.round((area?.height ?? 0) / 2),
  isMaximized: false,
})
