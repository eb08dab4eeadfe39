import { t } from '#ui/kit/i18n/i18n.ts'

const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

type Unit = 'minutes' | 'hours' | 'days' | 'months' | 'years'
const ago = (timeString: string) => t('time.ago.asAgo', { timeString })
/** Cached texts, since hundreds of messages show the same few. */
const known = new Map<string, string>()
function count(unit: Unit, time: number) {
  const key = `${time} ${unit}`
  if (!known.has(key)) known.set(key, ago(t(`time.ago.${unit}`, { time }, time)))
  return known.get(key)!
}

/**
 * Returns a text like "5 minutes ago". If `allowMoreThan24Hours` is false, dates older than a day get an empty text.
 */
export function timeSince(date: Date | null, now: Date, { allowMoreThan24Hours = true } = {}): string {
  if (!date) return ''
  const seconds = Math.floor((now.getTime() - date.getTime()) / 1000)
  if (seconds < MINUTE) return ago(t('time.ago.seconds'))
  if (seconds < HOUR) return count('minutes', Math.floor(seconds / MINUTE))
  if (seconds < DAY) return count('hours', Math.floor(seconds / HOUR))
  if (!allowMoreThan24Hours) return ''

  const days = Math.floor(seconds / DAY)
  if (days < 30) return count('days', days)
  // 30 days within the same calendar month also count as one month.
  const months = Math.max(1, 12 * (now.getFullYear() - date.getFullYear()) + now.getMonth() - date.getMonth())
  return months < 12 ? count('months', months) : count('years', Math.floor(months / 12))
}
