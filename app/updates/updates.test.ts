import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { askForRestart } from './launched.ts'
import { Updater, type UpdaterEvents } from './updater.ts'
import { startUpdates } from './updates.ts'

vi.mock('./launched.ts', () => ({
  hasLauncher: () => true,
  askForRestart: vi.fn(),
  runningVersion: () => '1.3.9',
  versionsBeside: () => '',
}))

const PERIOD = 5 * 60_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Starts the updates with mocked checks, which emit these events one after the other. */
function start(ends: [keyof UpdaterEvents, unknown?][], mayRestart = async () => true) {
  const check = vi.spyOn(Updater.prototype, 'check').mockImplementation(async function (this: Updater) {
    const [event, detail] = ends.shift() ?? ['notAvailable']
    this.emit(event as 'error', detail)
  })
  const options = {
    feed: 'https://updates.test',
    publicKey: '',
    mayRestart,
    showNotice: vi.fn(async () => {}),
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
  await vi.advanceTimersByTimeAsync(2 * PERIOD)
  expect(check).toHaveBeenCalledTimes(3)
  expect(showError.mock.calls).toEqual([['Error: ', expect.stringMatching(/^Error: offline\n +at /)]])

  close()
  await vi.advanceTimersByTimeAsync(0)
  expect(showError).toHaveBeenLastCalledWith('Error: ', 'unknown')
  await vi.advanceTimersByTimeAsync(2 * PERIOD)
  expect(showError).toHaveBeenCalledTimes(3)
  expect(log).toHaveBeenCalledTimes(3)
})

test('restarts immediately after a download', async () => {
  const { quit } = start([['downloaded']])
  await vi.advanceTimersByTimeAsync(1)
  expect(askForRestart).toHaveBeenCalledBefore(quit)
  expect(quit).toHaveBeenCalledOnce()
})

test('delays the restart while the page has unsaved input or doesn’t respond', async () => {
  const mayRestart = vi.fn().mockRejectedValueOnce(new Error('no answer')).mockResolvedValue(false)
  const { quit } = start([['downloaded'], ['downloaded']], mayRestart)
  await vi.advanceTimersByTimeAsync(PERIOD)
  expect(quit).not.toHaveBeenCalled()
  mayRestart.mockResolvedValue(true)
  await vi.advanceTimersByTimeAsync(5001)
  expect(quit).toHaveBeenCalledOnce()
})

test('doesn’t check for updates without a feed, and logs this once', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  const check = vi.spyOn(Updater.prototype, 'check')
  startUpdates({ feed: '', publicKey: '', mayRestart: vi.fn(), showNotice: vi.fn(), showError: vi.fn(), quit: vi.fn() })
  await vi.advanceTimersByTimeAsync(PERIOD)
  expect(log.mock.calls).toEqual([['No update feed is set: this version stays.']])
  expect(check).not.toHaveBeenCalled()
})
