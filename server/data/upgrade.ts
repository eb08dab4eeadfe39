import * as P from '#protocol'
import type { Data } from './data.ts'

/** Kinds of notifications that older pages showed as read without notifying the server. */
const SHOWN_AS_READ = /^(Creatables|Groups|Library|Profile|Friend(Cancelled|Rejected|Unfriended)$)/

/** Upgrades a store from an earlier version. Each step runs only once. */
export function upgrade(data: Data) {
  data.once('readShownAsRead', () => {
    for (const [key, notification] of [...data.notifications.range()]) {
      const { changeKind, created } = notification.kind!.value
      if (notification.read || !SHOWN_AS_READ.test(changeKind?.is ?? '')) continue
      notification.read = new P.Common.Receipt(created!.value)
      data.notifications.put(key, notification)
    }
  })
}
