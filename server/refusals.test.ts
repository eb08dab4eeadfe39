import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import type { CallName, Input } from './calls/handler.ts'
import { digestOf, type Person, signInInput, signUpInput, startTestServer, type TestServer } from './testing.ts'

const { AccountChange, FriendAcceptance, FriendChange, FriendId, InviteRole, ProfileChange } = P.Account
const { EntryChange } = P.Common

/** The people in the test cases: Ann and Bob don't know each other, Ann has blocked Cat, and Dan has signed out. */
interface Cast {
  ann: Person
  bob: Person
  cat: Person
  dan: Person
}
let cast: Cast
let server: TestServer

beforeAll(async () => {
  server = await startTestServer()
  const [ann, bob, cat, dan] = await Promise.all(['Ann', 'Bob', 'Cat', 'Dan'].map(server.newPerson))
  cast = { ann: ann!, bob: bob!, cat: cat!, dan: dan! }
  const block = P.Account.BlockedChange.AccountIds(EntryChange.Insert(cast.cat.accountId))
  await cast.ann.call('AccountChangeAccount', accountChange(AccountChange.Blocked(block))(cast))
  await cast.dan.call('AccountSignOut', cast.dan.requester)
})
afterAll(() => server.close())

/** Title, caller, call, input, and the expected status or message of the refusal. */
type Case = { [C in CallName]: [string, keyof Cast, C, (cast: Cast) => Input<C>, string | RegExp] }[CallName]

const accountChange =
  (change: P.Account.AccountChange, of: keyof Cast = 'ann') =>
  (people: Cast) =>
    new P.Account.ChangeAccountInput({ accountId: people[of].accountId, change })
const friendChange = (friend: keyof Cast | string, change: P.Account.FriendChange) => (people: Cast) =>
  new P.Account.ChangeFriendInput({
    friendId:
      friend in people
        ? FriendId.AccountId(people[friend as keyof Cast].accountId)
        : FriendId.EmailAddress(new P.Common.EmailAddress(friend)),
    change,
  })

const invite = FriendChange.Invited(InviteRole.Sender())
const nameless = AccountChange.Profile(ProfileChange.Name(new P.Common.Name(' ')))
const endless = AccountChange.Profile(ProfileChange.Name(new P.Common.Name('A'.repeat(50_000))))
const renamed = AccountChange.Profile(ProfileChange.Name(new P.Common.Name('Mallory')))
const online = AccountChange.Profile(ProfileChange.Online(new P.TorvelRuntime.TorvelBool(true)))
const { Password } = P.Account.SignInKind

const cases: Case[] = [
  [
    'sign up with an address in use',
    'ann',
    'AccountSignUp',
    () => signUpInput('BOB@example.org', 'Bob'),
    /already has/,
  ],
  [
    'sign up with an invalid address',
    'ann',
    'AccountSignUp',
    () => signUpInput('bob', 'Bob'),
    /not a valid email address/,
  ],
  ['sign up without a name', 'ann', 'AccountSignUp', () => signUpInput('eve@example.org', ''), /name is required/],
  [
    'sign up with too many accents in the name',
    'ann',
    'AccountSignUp',
    () => signUpInput('eve@example.org', `E${'\u0301'.repeat(100)}ve`),
    /too many accents/,
  ],
  ['take a name that is too long', 'ann', 'AccountChangeAccount', accountChange(endless), /name is too long/],
  [
    'sign up with a password that isn’t hashed',
    'ann',
    'AccountSignUp',
    () => signUpInput('eve@example.org', 'Eve', { password: new P.Auth.Password('secret') }),
    'Usage',
  ],
  [
    'sign in with a wrong password',
    'ann',
    'AccountSignIn',
    () => signInInput('bob@example.org', Password(digestOf('?'))),
    /wrong/,
  ],
  [
    'sign in to an unknown account',
    'ann',
    'AccountSignIn',
    () => signInInput('nobody@example.org', Password(digestOf('?'))),
    /wrong/,
  ],
  ['boot after signing out', 'dan', 'AggregateBoot', ({ dan }) => dan.requester, 'Unauthenticated'],
  [
    "act as another's account",
    'ann',
    'AccountPing',
    ({ ann, bob }) =>
      new P.Auth.Requester({
        token: ann.requester.token,
        identity: new P.Auth.Identity({ ...ann.requester.identity!, accountId: bob.accountId }),
      }),
    'Unauthenticated',
  ],
  ["change another's account", 'ann', 'AccountChangeAccount', accountChange(renamed, 'bob'), 'Unauthorized'],
  ['remove the name', 'ann', 'AccountChangeAccount', accountChange(nameless), /name is required/],
  ['claim to be online', 'ann', 'AccountChangeAccount', accountChange(online), 'Usage'],
  [
    "change another's password",
    'ann',
    'AccountChangeEmail',
    ({ bob }) =>
      new P.Account.ChangeEmailInput({
        emailId: bob.requester.identity!.emailId,
        change: P.Account.EmailChange.Password(digestOf('mine')),
      }),
    'Unauthorized',
  ],
  [
    "sign out another's device",
    'ann',
    'AccountChangeDevice',
    ({ bob }) =>
      new P.Account.ChangeDeviceInput({
        deviceId: bob.requester.identity!.deviceId,
        change: P.Auth.DeviceChange.State(P.Common.State.Inactive()),
      }),
    'NotFound',
  ],
  ['befriend oneself', 'ann', 'AccountChangeFriend', friendChange('ann', invite), 'Usage'],
  [
    'befriend an account that has blocked the caller',
    'cat',
    'AccountChangeFriend',
    friendChange('ann', invite),
    /doesn't accept invitations from you/,
  ],
  ['befriend a blocked account', 'ann', 'AccountChangeFriend', friendChange('cat', invite), /Unblock/],
  [
    'accept a friend request that doesn’t exist',
    'ann',
    'AccountChangeFriend',
    friendChange('bob', FriendChange.Accepted(FriendAcceptance.Account())),
    /already been changed/,
  ],
  ['invite a known address', 'ann', 'AccountChangeFriend', friendChange('bob@example.org', invite), /by name/],
  [
    'unfriend an address',
    'ann',
    'AccountChangeFriend',
    friendChange('eve@example.org', FriendChange.Unfriended()),
    'Usage',
  ],
  [
    'send an empty report',
    'ann',
    'AccountReport',
    () => new P.Account.ReportInput({ report: new P.Moderation.Report() }),
    'Usage',
  ],
]

test.each(cases)('refuses to %s', async (_, who, name, input, expected) => {
  // Keep an existing requester, since some are wrong on purpose.
  const sent = input(cast) as Input<typeof name> & { requester?: P.Auth.Requester }
  if (!(sent instanceof P.Auth.Requester)) sent.requester ??= cast[who].requester
  const refusal: unknown = await cast[who].client.call(name, sent).then(
    () => 'no refusal',
    error => error,
  )
  if (!(refusal instanceof P.Error.Error)) throw new Error(`Expected a refusal, got ${refusal}`)
  const said = refusal.Match({ Message: ({ value }) => value, Call: ({ status }) => status!.is })
  if (typeof expected === 'string') expect(said).toBe(expected)
  else expect(said).toMatch(expected)
})
