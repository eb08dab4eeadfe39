import { expect, test } from 'vitest'
import { DISPLAY, newSettingsFile } from './testing.ts'
import { windowStateKeeper } from './windowState.ts'

const SECOND = { x: -1280, y: 200, width: 1280, height: 800 }
const SIZE = { width: 1100, height: 800 }

test.each([
  ['on the only display', { x: 300, y: 50 }, [DISPLAY], true],
  ['partly beyond its edge', { x: -900, y: 50 }, [DISPLAY], true],
  ['on a display that is gone', { x: -1200, y: 300 }, [DISPLAY], false],
  ['on the second display', { x: -1200, y: 300 }, [DISPLAY, SECOND], true],
  ['with its title bar above every display', { x: 300, y: -40 }, [DISPLAY], false],
  ['below every display', { x: 300, y: 1070 }, [DISPLAY], false],
])('a window %s', (_, position, areas, isKept) => {
  const file = newSettingsFile()
  file.set('windowState.main', { ...SIZE, ...position, isMaximized: false })
  const { track: _track, ...state } = windowStateKeeper('main', file, areas)
  expect(state).toEqual({ ...SIZE, isMaximized: false, ...(isKept && position) })
})

test.each([[undefined], ['wide'], [{ width: '1', height: null }]])(
  'half the display without a sound state: %j',
  kept => {
    const file = newSettingsFile()
    if (kept) file.set('windowState.main', kept)
    expect(windowStateKeeper('main', file, [DISPLAY])).toMatchObject({ width: 960, height: 540, isMaximized: false })
  },
)
