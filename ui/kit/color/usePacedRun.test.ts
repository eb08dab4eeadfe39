import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePacedRun } from './usePacedRun.ts'

test('throttles and debounces calls, and runs a pending call when its scope ends', () => {
  vi.useFakeTimers()
  const done: number[] = []
  let at = 0
  const scope = effectScope()
  const paced = scope.run(() => usePacedRun(() => done.push(at)))!
  for (at = 0; at < 1000; at += 50) {
    paced.throttle(300)
    vi.advanceTimersByTime(50)
  }
  expect(done).toEqual([0, 250, 550, 850])
  vi.advanceTimersByTime(1000)

  done.length = 0
  paced.debounce(300)
  vi.advanceTimersByTime(299)
  paced.debounce(300)
  vi.advanceTimersByTime(299)
  expect(done).toEqual([])
  scope.stop()
  expect(done).toEqual([at])
  vi.useRealTimers()
})
