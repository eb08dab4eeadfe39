import { expect, test, vi } from 'vitest'
import { updateSettings } from '../settings.ts'
import { connectionPhase } from './phase.ts'
import { manualReconnect, reconnect } from './reconnection.ts'
import { socketConnection } from './socket.ts'

test('tries to reconnect without a network only if the server runs on this machine', async () => {
  vi.stubGlobal('navigator', { onLine: false })
  connectionPhase.value = 'retryingInBackground'
  const start = vi.spyOn(socketConnection, 'start').mockImplementation(({ onConnect }) => onConnect())
  expect([await manualReconnect(), start.mock.calls.length]).toEqual([false, 0])
  updateSettings({ webHost: '127.0.0.1:4760' })
  expect(await manualReconnect()).toBe(true)
  vi.unstubAllGlobals()
})

test('keeps trying to reconnect, at growing and randomized intervals', async () => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0.5).mockReturnValueOnce(0).mockReturnValueOnce(1)
  const begun = performance.now()
  const attempts: number[] = []
  vi.spyOn(socketConnection, 'start').mockImplementation(() => void attempts.push((performance.now() - begun) / 1000))
  void reconnect()
  await vi.advanceTimersByTimeAsync(220_000)
  expect(attempts).toEqual([0, 1, 2, 3, 7.75, 22.25, 44.25, 86.25, 148.25, 210.25])
  vi.useRealTimers()
})
