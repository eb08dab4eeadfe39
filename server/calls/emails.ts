import * as P from '#protocol'
import { deletePeople } from '../deletion.ts'
import { accountsOf } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import { hashToken, newToken } from '../secrets.ts'
import { sendProfileChange } from './accounts.ts'
import { stamp } from './events.ts'
import type { Call, Handlers } from './handler.ts'
import { link } from './mail.ts'
import { signOutDevice } from './signIn.ts'

const { EmailChange, EmailEvent, EmailState } = P.Account

export const emailCalls = {
  /**
   * Can be called without signing in, since users who confirm a deletion through the mailed link can't sign in any
   * more.
   */
  AccountChangeEmail({ emailId, change }, call) {
    const deletionToken = deletionTokenIn(change)
    if (deletionToken) return confirmDeletion(call, deletionToken)

    const caller = call.caller()
    if (emailId?.value !== caller.emailId) throw refuse.unauthorized('This email address is not yours')
    if (deletionToken === '') return requestDeletion(call, caller.emailId)
    if (!change?.IsOfKind('Password')) throw refuse.usage('Only the password can be changed')
    const login = call.data.logins.get(caller.emailId)
    call.data.logins.put(caller.emailId, { ...login, password: change.value.value })
    // The event doesn't contain the password, not even as a hash.
    return new EmailEvent({ emailId, ...stamp(call) })
  },
} satisfies Partial<Handlers>

/**
 * Returns the token of a call that deletes the account: empty when the deletion is requested, undefined in other calls.
 */
function deletionTokenIn(change?: P.Account.EmailChange) {
  const state = change?.IsOfKind('State') ? change.value : undefined
  return state?.IsOfKind('DeletionPending') ? state.value.value : undefined
}

/**
 * Signs out all devices, shows others that the profiles will be deleted, and mails the link that confirms the deletion.
 */
function requestDeletion(call: Call, emailId: number) {
  const { data } = call
  const email = data.emails.get(emailId)!
  // Only the mail contains the token itself.
  const state = EmailState.DeletionPending(new P.Auth.Token(''))
  const event = new EmailEvent({ emailId: email.id, change: EmailChange.State(state), ...stamp(call) })
  const token = newToken()
  data.deletions.put(hashToken(token), emailId)
  call.mail({
    to: email.emailAddress!.value,
    subject: 'Delete your Mirevo account',
    text: 'Open the link to confirm that you want to delete your account and all its profiles. This cannot be undone.',
    link: link('/confirmDeletion', { token }),
  })

  const pending = P.Account.AccountState.DeletionPending()
  for (const account of accountsOf(data, emailId)) {
    account.profile!.state = pending
    data.accounts.put(account.id!.value, account)
    sendProfileChange(call, account.id!, P.Account.ProfileChange.State(pending))
  }
  for (const device of data.devices.values())
    if (device.emailId?.value === emailId) signOutDevice(call, device.id!.value)
  data.emails.put(emailId, Object.assign(email, { state }))
  return event
}

function confirmDeletion(call: Call, token: string) {
  const key = hashToken(token)
  const emailId = call.data.deletions.get(key)
  if (!emailId) throw refuse.withUserMessage('This link is invalid or has already been used.')
  call.data.deletions.remove(key)
  deletePeople(call, emailId)
  const change = EmailChange.State(EmailState.Deleted())
  return new EmailEvent({ emailId: new P.Id.EmailId(emailId), change, created: call.now })
}
