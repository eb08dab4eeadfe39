import { symlinkSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { DISPLAY, FakePlatform, newSettingsFile } from './testing.ts'
import { windowStateKeeper } from './windowState.ts'

test.each([[undefined], ['wide'], [{ width: '1', height: null }]])(
  'uses half of the display if the stored state is %j',
  kept => {
    const file = newSettingsFile()
    if (kept) file.set('windowState.main', kept)
    expect(windowStateKeeper('main', file, DISPLAY)).toMatchObject({ width: 960, height: 540, isMaximized: false })
  },
)

test('logs an error when the bounds can’t be saved, and saves the next ones', async () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  const file = newSettingsFile()
  const window = await new FakePlatform().open({ url: 'https://app.test/', width: 800, height: 600 })
  windowStateKeeper('main', file, DISPLAY).track(window)
  symlinkSync('/dev/full', `${file.path}.new`)
  window.move({ x: 10 })
  expect(said).toHaveBeenCalledWith(expect.stringContaining('no space left on device'))
  expect(file.get('windowState.main')).toBeUndefined()
  window.move({ x: 20 })
  expect(file.get('windowState.main')).toMatchObject({ x: 20 })
})
