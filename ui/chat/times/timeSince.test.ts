import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { timeSince } from './timeSince.ts'
import { useTimeSince, useTimestampRefresh } from './useTimeSince.ts'

const NOW = new Date(2026, 4, 31, 12)
const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const before = (seconds: number) => new Date(NOW.getTime() - seconds * 1000)

it.each<[string, Date | null, string]>([
  ['no date', null, ''],
  ['a date in the future', before(-90), '< 1 minute ago'],
  ['59 seconds', before(59), '< 1 minute ago'],
  ['a minute', before(MINUTE), '1 minute ago'],
  ['nearly an hour', before(HOUR - 1), '59 minutes ago'],
  ['two hours', before(2 * HOUR), '2 hours ago'],
  ['25 hours', before(25 * HOUR), '1 day ago'],
  ['29 days', before(29 * DAY), '29 days ago'],
  ['30 days within one month', before(30 * DAY), '1 month ago'],
  ['three calendar months', new Date(2026, 1, 1), '3 months ago'],
  ['400 days', before(400 * DAY), '1 year ago'],
])('%s', (_, date, text) => expect(timeSince(date, NOW)).toBe(text))

it('returns an empty text for dates older than a day if `allowMoreThan24Hours` is false', () => {
  const options = { allowMoreThan24Hours: false }
  expect(timeSince(before(DAY - 1), NOW, options)).toBe('23 hours ago')
  expect(timeSince(before(DAY), NOW, options)).toBe('')
})

it('updates when the page becomes visible again after the device has slept', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOW })
  const scope = effectScope()
  onTestFinished(() => {
    scope.stop()
    vi.useRealTimers()
  })
  const shown = scope.run(() => {
    useTimestampRefresh()
    return useTimeSince(ref(before(MINUTE))).timeSince
  })!
  expect(shown.value).toBe('1 minute ago')
  vi.setSystemTime(NOW.getTime() + DAY * 1000)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(shown.value).toBe('1 day ago')
})
