import type { Bounds, ShellWindow } from './platform/platform.ts'
import type { SettingsFile } from './settingsFile.ts'

interface WindowState {
  /** Without a position the platform places the window. */
  x?: number
  y?: number
  width: number
  height: number
  isMaximized: boolean
}

/** How much of a window's upper edge must be in view to get hold of it. */
const HANDLE = { width: 100, height: 30 }

/** Remembers where a window was when the program last ran. `areas` are the displays', the primary one first. */
export function windowStateKeeper(name: string, file: SettingsFile, areas: Bounds[]) {
  const key = `windowState.${name}`
  const state = readState(file.get(key)) ?? halfOf(areas[0])

  /** Not before the window is seen: until then it is not where the person wants it. */
  function track(window: ShellWindow) {
    let wasSeen = false
    const save = () => {
      wasSeen ||= window.isVisible
      if (!wasSeen) return
      if (!window.isMaximized) Object.assign(state, window.bounds)
      state.isMaximized = window.isMaximized
      file.set(key, state)
    }
    window.on('bounds', save)
    window.on('closed', save)
  }
  const { x, y, ...size } = state
  return { ...size, ...(canBeSeen(state, areas) ? { x, y } : {}), track }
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

function canBeSeen({ x, y, width }: WindowState, areas: Bounds[]) {
  if (x === undefined || y === undefined) return false
  return areas.some(area => {
    const shared = Math.min(x + width, area.x + area.width) - Math.max(x, area.x)
    return shared >= HANDLE.width && y + HANDLE.height > area.y && y + HANDLE.height <= area.y + area.height
  })
}
