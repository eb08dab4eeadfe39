import * as P from '#protocol'
import type { Data } from './data.ts'

/** Pages showed news of these kinds as read without telling the server. */
const SHOWN_AS_READ = /^(Creatables|Groups|Library|Profile|Friend(Cancelled|Rejected|Unfriended)$)/

/** Brings a store of an earlier version up to date: each step is taken once. */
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
