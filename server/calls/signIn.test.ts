import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import {
  digestOf,
  mailedLinkParams,
  PASSWORD,
  Person,
  signInInput,
  signUpInput,
  startTestServer,
  type TestServer,
} from '../testing.ts'

const { Password, ActivateToken, OneTimeToken } = P.Account.SignInKind
const wrong = expect.objectContaining({ is: 'Message' })
const saying = (sentence: RegExp) => ({ is: 'Message', value: { value: expect.stringMatching(sentence) } })
const unauthenticated = expect.objectContaining({
  value: expect.objectContaining({ status: P.Error.Status.Unauthenticated() }),
})

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

const mailedToken = async (address: string) => new P.Auth.Token((await mailedLinkParams(server, address)).get('token')!)

test('requires an activation by mail before a new account can be used', async () => {
  const client = await server.connect()
  const { value: device } = await client.call('AccountSignUp', signUpInput('New@Example.org', 'New'))
  if (!(device instanceof P.Auth.DeviceCredentials)) throw new Error('A newcomer is not signed in yet')
  const identity = new P.Auth.Identity({
    accountId: new P.Id.AccountId(1),
    emailId: new P.Id.EmailId(1),
    deviceId: device.deviceId,
  })
  const early = new P.Auth.Requester({ identity, token: device.deviceToken })
  await expect(client.call('AggregateBoot', early)).rejects.toEqual(unauthenticated)
  const byPassword = signInInput('new@example.org', Password(digestOf(PASSWORD)))
  await expect(client.call('AccountSignIn', byPassword)).rejects.toMatchObject(saying(/not active yet/))

  // The page requests a one-time code to have the activation link sent again. The first link stays valid.
  const first = await mailedToken('new@example.org')
  await client.call('AccountRequestOneTimeCode', new P.Common.EmailAddress('new@example.org'))
  expect(await mailedToken('new@example.org')).not.toEqual(first)
  const activation = signInInput(
    'new@example.org',
    ActivateToken(first),
    P.Auth.DeviceIdentifier.DeviceCredentials(device),
  )
  const requester = await client.call('AccountSignIn', activation)
  expect(requester.identity!.deviceId).toEqual(device.deviceId)
  await expect(client.call('AccountSignIn', activation)).rejects.toMatchObject(saying(/already active/))

  const boot = await client.call('AggregateBoot', requester)
  if (!boot.IsOfKind('Baseline')) throw new Error('A boot begins with a baseline')
  expect([...boot.value.accountMap!.keys()]).toEqual([requester.identity!.accountId])
  expect(boot.value.device).toMatchObject({ id: device.deviceId, token: requester.token })
  expect(boot.value.users!.values[0]!.id).toEqual(boot.value.accountMap!.get(requester.identity!.accountId!)!.userId)
  expect((await client.call('AccountPing', requester)).value).toBeGreaterThan(0)
})

test('replaces an earlier sign-up when a user signs up again before the activation', async () => {
  const client = await server.connect()
  const mallory = await server.newPerson('Mallory')
  const signUp = async (name: string, password: string, friendAccountId?: P.Id.AccountId) => {
    const input = signUpInput('mia@example.org', name, { password: digestOf(password), friendAccountId })
    const { value } = await client.call('AccountSignUp', input)
    return { device: value as P.Auth.DeviceCredentials, token: ActivateToken(await mailedToken('mia@example.org')) }
  }
  const signIn = (kind: P.Account.SignInKind) => client.call('AccountSignIn', signInInput('mia@example.org', kind))
  const early = await signUp('Mallory', 'first', mallory.accountId)
  await mallory.boot()
  const [asked] = mallory.baseline.accountMap!.get(mallory.accountId)!.friends!.keys()
  await mallory.changeFriend(asked!, P.Account.FriendChange.Accepted(P.Account.FriendAcceptance.Account()))
  const late = await signUp('Mia', 'second')
  await expect(signIn(early.token)).rejects.toEqual(wrong)
  const { identity } = await signIn(late.token)
  await expect(signIn(Password(digestOf('first')))).rejects.toEqual(wrong)
  const { baseline } = await Person.signIn(client, 'mia@example.org', Password(digestOf('second')))
  const accounts = [...baseline.accountMap!.values()]
  expect(accounts.map(({ profile, friends }) => [profile!.name!.value, friends!.size])).toEqual([['Mia', 0]])
  const { deviceId, deviceToken: token } = early.device
  const old = new P.Auth.Requester({ identity: new P.Auth.Identity({ ...identity, deviceId }), token })
  await expect(client.call('AggregateBoot', old)).rejects.toEqual(unauthenticated)
})

test('accepts a one-time code once, and only the new password after a change', async () => {
  const ann = await server.newPerson('Ann')
  await ann.client.call('AccountRequestOneTimeCode', new P.Common.EmailAddress(ann.address))
  const code = OneTimeToken(await mailedToken(ann.address))
  await ann.client.call('AccountSignIn', signInInput(ann.address, code))
  await expect(ann.client.call('AccountSignIn', signInInput(ann.address, code))).rejects.toEqual(wrong)

  const change = P.Account.EmailChange.Password(digestOf('new one'))
  const { emailId } = ann.requester.identity!
  expect(
    (await ann.call('AccountChangeEmail', new P.Account.ChangeEmailInput({ emailId, change }))).change,
  ).toBeUndefined()
  const signIn = (password: string) =>
    ann.client.call('AccountSignIn', signInInput(ann.address, Password(digestOf(password))))
  await expect(signIn(PASSWORD)).rejects.toEqual(wrong)
  expect((await signIn('new one')).identity!.accountId).toEqual(ann.accountId)
})

test('limits wrong passwords per minute and address, even when many arrive at once', async () => {
  const [dan, eve] = await Promise.all([server.newPerson('Dan'), server.newPerson('Eve')])
  const signIn = (address: string, password: string) =>
    dan.client.call('AccountSignIn', signInInput(address, Password(digestOf(password))))
  await Promise.all(Array.from({ length: 10 }, () => signIn(dan.address, PASSWORD)))
  for (const address of [dan.address, 'nobody@example.org']) {
    const flood = await Promise.allSettled(Array.from({ length: 50 }, () => signIn(address, 'guessed')))
    const sentences = flood.map(tried => (tried.status === 'rejected' ? String(tried.reason.value.value) : 'accepted'))
    const checked = sentences.filter(sentence => sentence.includes('is wrong')).length
    expect(checked).toBeGreaterThan(3)
    expect(checked).toBeLessThan(8)
    expect(sentences.filter(sentence => sentence.startsWith('Too many'))).toHaveLength(50 - checked)
  }
  await expect(signIn(dan.address, PASSWORD)).rejects.toEqual(wrong)
  await signIn(eve.address, PASSWORD)
})

test('invalidates the credentials and stops the events on signing out, which can be repeated', async () => {
  const bob = await server.newPerson('Bob')
  const elsewhere = await Person.signIn(await server.connect(), bob.address)
  const otherWindow = await server.connect()
  await otherWindow.call('AggregateBoot', bob.requester)
  await bob.call('AccountSignOut', bob.requester)
  // Remove the event about the other device.
  bob.client.events.length = 0
  await vi.waitFor(() => expect(otherWindow.socket.readyState).toBe(otherWindow.socket.CLOSED))
  await bob.call('AccountSignOut', bob.requester)
  await expect(bob.call('AccountPing', bob.requester)).rejects.toEqual(unauthenticated)

  const name = P.Account.AccountChange.Profile(P.Account.ProfileChange.Name(new P.Common.Name('Bobby')))
  await elsewhere.call(
    'AccountChangeAccount',
    new P.Account.ChangeAccountInput({ accountId: bob.accountId, change: name }),
  )
  await elsewhere.client.event(event => event.is === 'Account')
  expect(bob.client.events).toEqual([])
})

test('closes the socket and invalidates the credentials of a device that is signed out from another one', async () => {
  const cat = await server.newPerson('Cat')
  const phone = await Person.signIn(await server.connect(), cat.address)
  const { deviceId } = phone.requester.identity!
  const devices = async () => (await cat.call('AccountGetDevices', cat.requester)).values
  expect(await devices()).toHaveLength(2)
  expect((await devices()).some(({ token }) => token)).toBe(false)

  const change = P.Auth.DeviceChange.State(P.Common.State.Inactive())
  await cat.call('AccountChangeDevice', new P.Account.ChangeDeviceInput({ deviceId, change }))
  await vi.waitFor(() => expect(phone.client.socket.readyState).toBe(phone.client.socket.CLOSED))
  const again = await server.connect()
  await expect(again.call('AggregateBoot', phone.requester)).rejects.toEqual(unauthenticated)
  expect(await devices()).toHaveLength(1)
})

test('names a device even if another user was signed in on it', async () => {
  const [eve, client] = await Promise.all([server.newPerson('Eve'), server.connect()])
  const context = new P.Auth.DeviceContext({ userAgent: new P.Auth.UserAgent('Firefox on Linux') })
  const deviceIdentifier = P.Auth.DeviceIdentifier.DeviceContext(context)
  const { value } = await client.call('AccountSignUp', signUpInput('fay@example.org', 'Fay', { deviceIdentifier }))
  const device = P.Auth.DeviceIdentifier.DeviceCredentials(value as P.Auth.DeviceCredentials)
  await client.call('AccountSignIn', signInInput(eve.address, Password(digestOf(PASSWORD)), device))
  const devices = await eve.call('AccountGetDevices', eve.requester)
  expect(devices.values.map(({ name }) => name?.value)).toContain('Firefox on Linux')
})

test('names a device that signs in with a token that another window has renewed', async () => {
  const client = await server.connect()
  const context = new P.Auth.DeviceContext({ userAgent: new P.Auth.UserAgent('Firefox on Linux') })
  const deviceIdentifier = P.Auth.DeviceIdentifier.DeviceContext(context)
  const { value } = await client.call('AccountSignUp', signUpInput('gil@example.org', 'Gil', { deviceIdentifier }))
  const device = P.Auth.DeviceIdentifier.DeviceCredentials(value as P.Auth.DeviceCredentials)
  await Person.signIn(client, 'gil@example.org', ActivateToken(await mailedToken('gil@example.org')), device)

  const gil = await Person.signIn(await server.connect(), 'gil@example.org', Password(digestOf(PASSWORD)), device)
  const devices = await gil.call('AccountGetDevices', gil.requester)
  expect(devices.values.map(({ name }) => name?.value)).toEqual(['Firefox on Linux', 'Firefox on Linux'])
})
