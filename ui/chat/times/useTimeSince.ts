import { useEventListener, useIntervalFn } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { eventBus, useBusEvent } from '#ui/kit/base/eventBus.ts'
import { timeSince as describe } from './timeSince.ts'

/** Milliseconds. */
const REFRESH_PERIOD = 60_000

/** Returns the time since a date as text, updated by `useTimestampRefresh` unless `inert` is true. */
export function useTimeSince(
  date: Readonly<Ref<Date | null>>,
  { allowMoreThan24Hours = true, inert = false }: { allowMoreThan24Hours?: boolean; inert?: boolean } = {},
) {
  const now = ref(new Date())
  const timeSince = computed(() => describe(date.value, now.value, { allowMoreThan24Hours }))
  if (!inert)
    useBusEvent('REFRESH_TIME_STAMPS', () => {
      now.value = new Date()
    })
  return { timeSince }
}

/**
 * Updates all times of the page every minute, and when the page becomes visible, since timers pause while a device
 * sleeps.
 */
export function useTimestampRefresh() {
  const refresh = () => eventBus.emit('REFRESH_TIME_STAMPS')
  useIntervalFn(refresh, REFRESH_PERIOD)
  useEventListener(document, 'visibilitychange', refresh)
}
