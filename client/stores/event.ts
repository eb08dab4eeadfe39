import { defineStore } from 'pinia'
import { reactive } from 'vue'
import type * as P from '#protocol'
import { Counter } from '../util/counter.ts'
import { registerReset } from './resetStores.ts'

export interface EventLogEntry {
  event: P.Aggregate.BootEvent
  id: number
  notified: boolean
  timestamp: Date
}

const KEPT_EVENTS = 1000

/** Log of the latest events from the boot stream. */
export const useEventStore = defineStore('event', () => {
  const events = reactive(new Map<number, EventLogEntry>())
  const ids = new Counter()
  function storeEvent(event: P.Aggregate.BootEvent) {
    const id = ids.next()
    events.set(id, { event, id, notified: false, timestamp: new Date() })
    events.delete(id - KEPT_EVENTS)
    return id
  }
  const getEvents = (): EventLogEntry[] => [...events.values()]
  function updateEventNotificationData(id: number, notified: boolean) {
    const entry = events.get(id)
    if (entry) entry.notified = notified
  }
  function $reset() {
    events.clear()
    ids.reset()
  }
  return { events, storeEvent, getEvents, updateEventNotificationData, $reset }
})

registerReset('signOut', useEventStore)
