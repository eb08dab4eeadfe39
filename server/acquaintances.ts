import { groupAudience } from './audience.ts'
import type { Data } from './data/data.ts'

/** Who sees the profiles of some accounts: their friends, who asks to be one, and everybody in their groups. */
export function acquaintances(data: Data, accountIds: Iterable<number>) {
  const known = new Set<number>()
  const groupIds = new Set<number>()
  for (const id of accountIds) {
    const account = data.accounts.get(id)
    for (const friend of account?.friends?.keys() ?? []) if (friend.IsOfKind('AccountId')) known.add(friend.value.value)
    for (const groupId of account?.groups?.keys() ?? []) groupIds.add(groupId.value)
  }
  for (const groupId of groupIds) {
    const group = data.groups.get(groupId)
    for (const id of group ? groupAudience(group) : []) known.add(id)
  }
  return known
}
