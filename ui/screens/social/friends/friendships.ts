import * as P from '#protocol'
import type { AccountProfile } from '#client/model/account/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { saveInPlace } from '../../shared/saveInPlace.ts'

const { FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account

/** Profile, or the email address of a person who may not have an account yet. */
type Person = AccountProfile | string

function change(person: Person, friendChange: P.Account.FriendChange) {
  const id =
    typeof person === 'string'
      ? FriendId.EmailAddress(new P.Common.EmailAddress(person))
      : FriendId.AccountId(person.torvelId)
  return useAccountStore().updateFriendship(id, friendChange)
}
/** People with a pending change. The server would refuse further clicks until it's done. */
const waiting = new Set<Person>()
const atOneClick = (friendChange: () => P.Account.FriendChange) => async (person: Person) => {
  if (waiting.has(person)) return
  waiting.add(person)
  await saveInPlace(() => change(person, friendChange()))
  waiting.delete(person)
}

export const sendRequest = (person: Person) => change(person, FriendChange.Invited(InviteRole.Sender()))
export const acceptRequest = atOneClick(() => FriendChange.Accepted(FriendAcceptance.Account()))
export const declineRequest = atOneClick(() => FriendChange.Rejected())
export const cancelRequest = atOneClick(() => FriendChange.Cancelled())
export const endFriendship = atOneClick(() => FriendChange.Unfriended())
