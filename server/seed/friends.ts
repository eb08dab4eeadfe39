import * as P from '#protocol'
import { friendCalls } from '../calls/friends.ts'
import type { SeededAccounts } from './people.ts'
import { friends, type PersonName, requests } from './story/people.ts'

const { ChangeFriendInput, FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account

export function addFriends({ callAs, idOf }: SeededAccounts) {
  const change = (one: PersonName, other: PersonName, when: string, change: P.Account.FriendChange) =>
    friendCalls.AccountChangeFriend(
      new ChangeFriendInput({ friendId: FriendId.AccountId(idOf(other)), change }),
      callAs(one, when),
    )
  for (const [one, other] of friends) {
    change(one, other, '100 12:00', FriendChange.Invited(InviteRole.Sender()))
    change(other, one, '100 13:00', FriendChange.Accepted(FriendAcceptance.Account()))
  }
  for (const [one, other] of requests) change(one, other, '25', FriendChange.Invited(InviteRole.Sender()))
}
