import { useEventListener, useIntervalFn } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { eventBus, useBusEvent } from '#ui/kit/base/eventBus.ts'
import { timeSince as describe } from './timeSince.ts'

const REFRESH_PERIOD = 60_000

/** How long ago it was, kept current by `useTimestampRefresh`, unless it is `inert`. */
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

/** One event a minute for all the times of a page, and one when it is seen again: while a device sleeps, timers rest. */
export function useTimestampRefresh() {
  const refresh = () => eventBus.emit('REFRESH_TIME_STAMPS')
  useIntervalFn(refresh, REFRESH_PERIOD)
  useEventListener(document, 'visibilitychange', refresh)
}
