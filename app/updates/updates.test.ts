import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { requestRestart } from './launcherChannel.ts'
import { Updater, type UpdaterEvents } from './updater.ts'
import { startUpdates } from './updates.ts'

vi.mock('./launcherChannel.ts', () => ({
  hasLauncher: () => true,
  requestRestart: vi.fn(),
  runningVersion: () => '1.3.9',
  downloadedVersionsFolder: () => '',
}))

const CHECK_INTERVAL = 5 * 60_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Starts the updates with mocked checks, which emit these events one after the other. */
function start(ends: [keyof UpdaterEvents, unknown?][], canRestart = async () => true) {
  const check = vi.spyOn(Updater.prototype, 'check').mockImplementation(async function (this: Updater) {
    const [event, detail] = ends.shift() ?? ['notAvailable']
    this.emit(event as 'error', detail)
  })
  const options = {
    feed: 'https://updates.test',
    publicKey: '',
    canRestart,
    showNotification: vi.fn(async () => {}),
    showError: vi.fn(async (_title: string, _text: string) => {}),
    quit: vi.fn(async () => {}),
  }
  startUpdates(options)
  return { ...options, check }
}

test('shows errors one at a time, and the same error again only after a successful check', async () => {
  const offline = () => new Error('offline')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { showError, check } = start([
    ['error', offline()],
    ['error', offline()],
    ['error', undefined],
    ['notAvailable'],
    ['error', offline()],
  ])
  let close = () => {}
  showError.mockImplementationOnce(() => new Promise(closed => (close = closed)))
  await vi.advanceTimersByTimeAsync(2 * CHECK_INTERVAL)
  expect(check).toHaveBeenCalledTimes(3)
  expect(showError.mock.calls).toEqual([['Error: ', expect.stringMatching(/^Error: offline\n +at /)]])

  close()
  await vi.advanceTimersByTimeAsync(0)
  expect(showError).toHaveBeenLastCalledWith('Error: ', 'unknown')
  await vi.advanceTimersByTimeAsync(2 * CHECK_INTERVAL)
  expect(showError).toHaveBeenCalledTimes(3)
  expect(log).toHaveBeenCalledTimes(3)
})

test('restarts immediately after a download', async () => {
  const { quit } = start([['downloaded']])
  await vi.advanceTimersByTimeAsync(1)
  expect(requestRestart).toHaveBeenCalledBefore(quit)
  expect(quit).toHaveBeenCalledOnce()
})

test('delays the restart while the page has unsaved input or doesn’t respond', async () => {
  const canRestart = vi.fn().mockRejectedValueOnce(new Error('no answer')).mockResolvedValue(false)
  const { quit } = start([['downloaded'], ['downloaded']], canRestart)
  await vi.advanceTimersByTimeAsync(CHECK_INTERVAL)
  expect(quit).not.toHaveBeenCalled()
  canRestart.mockResolvedValue(true)
  await vi.advanceTimersByTimeAsync(5001)
  expect(quit).toHaveBeenCalledOnce()
})

test('doesn’t check for updates without a feed, and logs this once', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  const check = vi.spyOn(Updater.prototype, 'check')
  startUpdates({
    feed: '',
    publicKey: '',
    canRestart: vi.fn(),
    showNotification: vi.fn(),
    showError: vi.fn(),
    quit: vi.fn(),
  })
  await vi.advanceTimersByTimeAsync(CHECK_INTERVAL)
  expect(log.mock.calls).toEqual([['No update feed is set, so the program won’t be updated.']])
  expect(check).not.toHaveBeenCalled()
})
