import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useRateLimit } from './useRateLimit.ts'

test('throttles and debounces calls, and runs a pending call when its scope ends', () => {
  vi.useFakeTimers()
  const done: number[] = []
  let at = 0
  const scope = effectScope()
  const call = scope.run(() => useRateLimit(() => done.push(at)))!
  for (at = 0; at < 1000; at += 50) {
    call.throttle(300)
    vi.advanceTimersByTime(50)
  }
  expect(done).toEqual([0, 250, 550, 850])
  vi.advanceTimersByTime(1000)

  done.length = 0
  call.debounce(300)
  vi.advanceTimersByTime(299)
  call.debounce(300)
  vi.advanceTimersByTime(299)
  expect(done).toEqual([])
  scope.stop()
  expect(done).toEqual([at])
  vi.useRealTimers()
})
