import * as P from '#protocol'

/** Returns the local time with milliseconds. */
export function formatLogTimestamp() {
  const now = new Date()
  return `${now.toLocaleTimeString()}.${String(now.getMilliseconds()).padStart(3, '0')}`
}

export function isSameDay(a: Date, b: Date) {
  return a.getFullYear() === b.getFullYear() && a.getMonth() === b.getMonth() && a.getDate() === b.getDate()
}

export function toSecondClock(date: Date) {
  return new P.Torvel.SecondClock(BigInt(Math.floor(date.getTime() / 1000)))
}

export function fromSecondClock(seconds: bigint | { value: bigint }) {
  return new Date(Number(typeof seconds === 'bigint' ? seconds : seconds.value) * 1000)
}

/** Converts an optional field. Returns null if it is missing. */
export const dateOf = (seconds?: { value: bigint }) => (seconds ? fromSecondClock(seconds) : null)

const LONG_DATE = { weekday: 'long', day: 'numeric', month: 'long', year: 'numeric' } as const
const NUMERIC_DATE = { day: 'numeric', month: 'numeric', year: 'numeric' } as const
const TIME = { hour: 'numeric', minute: 'numeric' } as const

/**
 * Returns a function that formats dates in the current time zone. It reuses one `Intl.DateTimeFormat`, since creating
 * one is slow. That object keeps its time zone, but the user may travel while the page is open. So it uses UTC, and the
 * dates are shifted by the current offset.
 */
function dateFormat(options: Intl.DateTimeFormatOptions) {
  let format: Intl.DateTimeFormat | undefined
  return (date: Date) => {
    format ??= new Intl.DateTimeFormat(undefined, { ...options, timeZone: 'UTC' })
    return format.format(date.getTime() - date.getTimezoneOffset() * 60_000)
  }
}
export const formatLongDate = dateFormat(LONG_DATE)
export const formatLongDateTime = dateFormat({ ...LONG_DATE, ...TIME })
export const formatNumericDateTime = dateFormat({ ...NUMERIC_DATE, ...TIME })
