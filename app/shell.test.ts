import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readSettings } from './settings.ts'
import { Shell } from './shell.ts'
import { FakePlatform, newSettingsFile } from './testing.ts'

const PAGE = 'https://app.test/'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function startShell({ platform = new FakePlatform(), file = newSettingsFile() } = {}) {
  const settings = readSettings(file, {}, { MIREVO_WEB_HOST: 'product.test' })
  const splashAddress = `${PAGE}splash.html`
  const shell = new Shell({ platform, settings, file, secrets: null, pageAddress: PAGE, splashAddress })
  await shell.start()
  const [splash, main] = platform.windows
  return { platform, file, shell, splash: splash!, main: main! }
}

test('shows the splash screen until the page is ready, and focuses the window after 10 s', async () => {
  const { splash, main } = await startShell()
  expect(splash.options).toMatchObject({ splash: true, width: 600, height: 400, x: 660, y: 340 })
  expect(main.options).toMatchObject({ hidden: true, width: 1025, height: 769, minWidth: 1025, minHeight: 769 })
  expect([splash.isOpen, main.isVisible]).toEqual([true, false])

  await main.options.bridges!.shellBridge!.hideSplashScreen!()
  expect([splash.isOpen, main.isVisible]).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(main.shown).toEqual([{ focus: false }, { focus: true }])
})

test.each([
  ['has already focused it', 'before', true],
  ['has used another program', 'elsewhere', false],
])('doesn’t focus the visible window when the user %s', async (_, use, hadIt) => {
  const { platform, main } = await startShell()
  await main.options.bridges!.shellBridge!.hideSplashScreen!()
  if (hadIt) main.emit('focus')
  platform.userInput = use
  await vi.advanceTimersByTimeAsync(10_000)
  expect(main.shown).toEqual([{ focus: false }])
})

test('shows the window after 10 s if the page never reports that it is ready', async () => {
  const { splash, main } = await startShell()
  await vi.advanceTimersByTimeAsync(9_999)
  expect(main.isVisible).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect([splash.isOpen, main.isVisible]).toEqual([false, true])
})

test('delays requests from the page until its window is open', async () => {
  const platform = new FakePlatform()
  const open = platform.open.bind(platform)
  platform.open = async options => {
    const window = await open(options)
    void options.bridges?.shellBridge?.hideSplashScreen?.()
    await vi.advanceTimersByTimeAsync(100)
    return window
  }
  const { splash, main } = await startShell({ platform })
  await vi.advanceTimersByTimeAsync(0)
  expect([splash.isOpen, main.isVisible, platform.hasQuit]).toEqual([false, true, false])
})

test('keeps the splash screen until the main window opens', async () => {
  const platform = new FakePlatform()
  const open = platform.open.bind(platform)
  platform.open = options => (options.hidden ? new Promise(() => {}) : open(options))
  void startShell({ platform })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(platform.windows.map(({ isOpen }) => isOpen)).toEqual([true])
})

test('shows an error only after the main window, and quits with that window even if the error is open', async () => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
  const { platform, shell, main } = await startShell()
  const showError = vi.spyOn(platform, 'showError').mockReturnValue(new Promise(() => {}))
  void shell.showError('Error: ', 'offline')
  await shell.hideSplashScreen()
  await vi.advanceTimersByTimeAsync(9_999)
  expect(showError).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(main.shown).toHaveLength(2)
  expect(showError).toHaveBeenCalledWith('Error: ', 'offline')
  await main.destroy()
  await shell.ended
})

test('opens one main window when the program is started twice at once', async () => {
  const platform = new FakePlatform()
  const open = platform.open.bind(platform)
  platform.open = options => {
    if (options.splash) platform.activate()
    return open(options)
  }
  await startShell({ platform })
  expect(platform.windows).toHaveLength(2)
})

test('fails to start if the main window can’t open', async () => {
  const platform = new FakePlatform()
  const open = platform.open.bind(platform)
  platform.open = async options => {
    if (options.hidden) throw new Error('No more windows')
    return open(options)
  }
  await expect(startShell({ platform })).rejects.toThrow('No more windows')
})

test('restores the bounds and the maximized state after a restart', async () => {
  const first = await startShell()
  await first.shell.hideSplashScreen()
  first.main.move({ x: 200, y: 100, width: 1300, height: 900 })
  await first.main.maximize()
  first.main.move({ x: 0, y: 0, width: 1920, height: 1080 })
  await first.main.destroy()

  const { main, shell } = await startShell({ file: first.file })
  expect(main.options).toMatchObject({ x: 200, y: 100, width: 1300, height: 900 })
  expect(main.isMaximized).toBe(false)
  await shell.hideSplashScreen()
  expect(main.isMaximized).toBe(true)
})

test('opens links in the system’s browser and exposes only the bridge to the page', async () => {
  const { platform, main } = await startShell()
  for (const address of ['https://example.com/a b', 'file:///etc/passwd', `${PAGE}groups`]) main.emit('link', address)
  expect(platform.outside).toEqual(['https://example.com/a%20b'])
  platform.openOutside = () => Promise.reject(new Error('No browser'))
  main.emit('link', 'https://example.com/')
  await vi.waitFor(() => expect(main.notices).toEqual(['No program was found to open https://example.com/']))
  expect(Object.keys(main.options.bridges!)).toEqual(['shellBridge'])
  const operations = ['getStatus', 'getTikTokEmbed', 'hideSplashScreen', 'refresh']
  expect(Object.keys(main.options.bridges!.shellBridge!).sort()).toEqual(operations)
  await main.options.bridges!.shellBridge!.refresh!()
  expect(main.reloads).toBe(1)
})

test.each([
  ['linux', true],
  ['darwin', false],
])('quits on %s when the last window closes: %s', async (system, quits) => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue(system as NodeJS.Platform)
  const { platform, shell, main } = await startShell()
  await shell.hideSplashScreen()
  await main.destroy()
  await vi.advanceTimersByTimeAsync(0)
  expect(platform.hasQuit).toBe(quits)
  if (quits) return shell.ended
  platform.activate()
  await vi.advanceTimersByTimeAsync(0)
  expect(platform.windows).toHaveLength(3)
  platform.end()
  await shell.ended
})
