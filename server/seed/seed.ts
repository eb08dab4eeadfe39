import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { timeOf } from './callContext.ts'
import { addEmojis } from './emojis.ts'
import { addFriends } from './friends.ts'
import { addGroups } from './groups.ts'
import { addFeatures, addMarket } from './market.ts'
import { addPeople } from './people.ts'

/**
 * Fills a new store with example data. People, emojis and features are stored directly. Everything else is created by
 * the handlers of client calls, so that it is stored like real data.
 */
export function seed(data: Data) {
  const accounts = addPeople(data)
  const emojiIds = addEmojis(accounts.systemCall)
  addFeatures(accounts.systemCall)
  addFriends(accounts)
  addMarket(accounts)
  addGroups(accounts, emojiIds)
  readOldNotifications(data)
}

/** Marks notifications as read, except those of the last half hour. */
function readOldNotifications(data: Data) {
  const newsSince = BigInt(timeOf('30'))
  for (const [key, notification] of [...data.notifications.range()]) {
    const { created } = notification.kind!.value
    if (!created || created.value >= newsSince) continue
    notification.read = new P.Common.Receipt(created.value)
    data.notifications.put(key, notification)
  }
}
