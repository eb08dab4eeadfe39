import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { timeOf } from './actor.ts'
import { addEmojis } from './emojis.ts'
import { addFriends } from './friends.ts'
import { addGroups } from './groups.ts'
import { addFeatures, addMarket } from './market.ts'
import { addPeople } from './people.ts'

/**
 * What a new store starts with. After the people, emojis and features, everything happens through the calls that
 * clients send, so it is stored as if it had really happened.
 */
export function seed(data: Data) {
  const cast = addPeople(data)
  const emojiIds = addEmojis(cast.house)
  addFeatures(cast.house)
  addFriends(cast)
  addMarket(cast)
  addGroups(cast, emojiIds)
  readOldNotifications(data)
}

/** Only the last half hour is news. */
function readOldNotifications(data: Data) {
  const newsSince = BigInt(timeOf('30'))
  for (const [key, notification] of [...data.notifications.range()]) {
    const { created } = notification.kind!.value
    if (!created || created.value >= newsSince) continue
    notification.read = new P.Common.Receipt(created.value)
    data.notifications.put(key, notification)
  }
}
