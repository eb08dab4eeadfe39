import * as P from '#protocol'
import type { AccountProfile } from '#client/model/account/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { saveOrAlert } from '../../shared/autosave.ts'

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
const pending = new Set<Person>()
const ignoringRepeats = (friendChange: () => P.Account.FriendChange) => async (person: Person) => {
  if (pending.has(person)) return
  pending.add(person)
  await saveOrAlert(() => change(person, friendChange()))
  pending.delete(person)
}

export const sendRequest = (person: Person) => change(person, FriendChange.Invited(InviteRole.Sender()))
export const acceptRequest = ignoringRepeats(() => FriendChange.Accepted(FriendAcceptance.Account()))
export const declineRequest = ignoringRepeats(() => FriendChange.Rejected())
export const cancelRequest = ignoringRepeats(() => FriendChange.Cancelled())
export const endFriendship = ignoringRepeats(() => FriendChange.Unfriended())
