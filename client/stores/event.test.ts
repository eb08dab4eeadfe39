import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import * as P from '#protocol'
import { useEventStore } from './event.ts'

it('keeps the latest thousand events', () => {
  setActivePinia(createPinia())
  const log = useEventStore()
  for (let at = 0; at < 1005; at++) log.storeEvent(P.Aggregate.BootEvent.Baseline(new P.Aggregate.Baseline()))
  const ids = log.getEvents().map(({ id }) => id)
  expect([ids.length, ids[0], ids.at(-1)]).toEqual([1000, 5, 1004])
})
