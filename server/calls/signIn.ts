import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { nameOfDevice } from '../deviceNames.ts'
import { appearsOffline } from '../people/visibility.ts'
import { accountIdsOf, addAccount, addEmail, normalizeAddress } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import { hashToken, isDigest, newToken, equalInConstantTime, slowHash } from '../secrets.ts'
import { checkName, checkTexts } from '../texts.ts'
import { runLimited } from '../concurrencyLimit.ts'
import { checkAttempts, recordWrongPassword } from '../wrongPasswords.ts'
import { sendProfileChange } from './accounts.ts'
import { convertInvitations } from './friends.ts'
import type { Call, CallName, Handlers, Input } from './handler.ts'
import { checkAddress, checkMailRate, findEmail, link } from './mail.ts'

const { EmailState, SignUpOutput } = P.Account
const { EMPTY } = P.TorvelRuntime

/** Time between a client's pings, in seconds. */
export const PING_SECONDS = 30

/** Returns the same message for every reason, so that it doesn't reveal which addresses have an account. */
const refused = () =>
  refuse.withUserMessage('The email address, password or code is wrong, or the account is not active.')

/** Slow work on a call's input before its transaction. It replaces a password's digest with a slow hash. */
export const preprocessors: { [C in CallName]?: (input: Input<C>, data: Data) => Promise<void> } = {
  async AccountSignIn({ emailAddress, signInKind }, data) {
    if (!signInKind?.IsOfKind('Password')) return
    const address = checkAddress(emailAddress?.value)
    const emailId = data.addresses.get(address)
    const known = (emailId && data.logins.get(emailId)?.password) || undefined
    const digest = signInKind.value.value
    const hash = await runLimited(async () => {
      checkAttempts(data, address)
      const tried = await slowHash(digest, known)
      if (!equalInConstantTime(tried, known)) recordWrongPassword(data, address)
      return tried
    })
    signInKind.value = new P.Auth.Password(hash)
  },
  async AccountSignUp(input) {
    input.password = await hashed(input.password)
  },
  async AccountChangeEmail({ change }) {
    if (change?.IsOfKind('Password')) change.value = await hashed(change.value)
  },
}

async function hashed(password?: P.Auth.Password) {
  if (!isDigest(password?.value)) throw refuse.usage('The password must be its SHA-256 digest in Base64')
  return new P.Auth.Password(await runLimited(() => slowHash(password!.value)))
}

export const signInCalls = {
  AccountSignUp({ emailAddress, name, password, visibility, activateToken, deviceIdentifier, friendAccountId }, call) {
    const { data } = call
    const address = checkAddress(emailAddress?.value)
    checkName(name)
    checkTexts(name!)
    const known = findEmail(data, address)
    // Users who have lost the activation mail can sign up again. Only the latest name, password and link are valid.
    const isUnactivated = known?.state?.IsOfKind('Activate')
    if (known && !isUnactivated && !known.state?.IsOfKind('Invited'))
      throw refuse.withUserMessage('This email address already has an account.')
    // The token of an invitation proves the address that it was mailed to. Other addresses need an activation by mail.
    const invited = !!activateToken && isActivationToken(data, known, activateToken)
    if (isUnactivated && !invited) checkMailRate(call, address)

    const email = known ?? addEmail(data, address, call.now)
    const token = newToken()
    // Only the mail contains the token itself.
    email.state = invited ? EmailState.Active() : EmailState.Activate(new P.Auth.Token(''))
    const earlierAccount = isUnactivated && data.accounts.get(email.defaultAccountId!.value)
    const account = earlierAccount || addAccount(data, email, call.now, { name, visibility })
    const { invitedBy = [] } = data.logins.get(email.id!.value) ?? {}
    const activateTokens = invited ? [] : [hashToken(token)]
    data.logins.put(email.id!.value, { password: password!.value, activateTokens })

    const device = registerDevice(call, email, deviceIdentifier)
    call.setCaller({ accountId: account.id!.value, deviceId: device.deviceId.value, emailId: email.id!.value })
    if (earlierAccount) replaceSignUp(call, earlierAccount, { name, visibility }, device.deviceId)
    convertInvitations(call, account, address, invitedBy, friendAccountId?.value)
    if (invited) return SignUpOutput.Requester(requester(email, device))
    mailActivation(call, address, token)
    return SignUpOutput.DeviceCredentials(device)
  },

  AccountSignIn({ emailAddress, signInKind, deviceIdentifier }, call) {
    const { data } = call
    const email = findEmail(data, normalizeAddress(emailAddress?.value))
    const login = email && data.logins.get(email.id!.value)
    if (!email || !login || !signInKind) throw refused()
    const activates = signInKind.IsOfKind('ActivateToken') && email.state?.IsOfKind('Activate')
    const needsActivation = signInKind.IsOfKind('Password') && email.state?.IsOfKind('Activate')
    if (!activates && !needsActivation && !email.state?.IsOfKind('Active')) throw refused()

    const right = signInKind.Match({
      Password: hash => equalInConstantTime(hash.value, login.password),
      OneTimeToken: token => equalInConstantTime(hashToken(token.value), login.oneTimeToken),
      ActivateToken: token => isActivationToken(data, email, token),
    })
    if (!right) throw refused()
    if (needsActivation)
      throw refuse.withUserMessage(
        'This account is not active yet. Open the link in the email we sent you, or request a one time code to get a new link.',
      )
    if (signInKind.IsOfKind('ActivateToken') && !activates)
      throw refuse.withUserMessage('This account is already active. You can sign in.')
    if (signInKind.IsOfKind('OneTimeToken')) login.oneTimeToken = undefined
    data.logins.put(email.id!.value, login)
    email.state = EmailState.Active()
    email.lastSeen = call.now
    data.emails.put(email.id!.value, email)
    return requester(email, registerDevice(call, email, deviceIdentifier))
  },

  AccountRequestOneTimeCode(emailAddress, call) {
    const { data } = call
    const address = normalizeAddress(emailAddress.value)
    const email = findEmail(data, address)
    const login = email && data.logins.get(email.id!.value)
    // Unknown addresses get the same response as known ones.
    if (!email || !login) return EMPTY
    checkMailRate(call, address)
    const token = newToken()
    if (email.state?.IsOfKind('Activate')) {
      login.activateTokens = [...(login.activateTokens ?? []), hashToken(token)]
      mailActivation(call, address, token)
    } else if (email.state?.IsOfKind('Active')) {
      login.oneTimeToken = hashToken(token)
      const text = 'Open the link to sign in. It works only once. If you did not request it, you can ignore this email.'
      call.mail({
        to: address,
        subject: 'Sign in to Mirevo',
        text,
        link: link('/oneTimeCode', { email: address, token }),
      })
    }
    data.logins.put(email.id!.value, login)
    return EMPTY
  },

  AccountSignOut(_, call) {
    const caller = signedIn(call)
    if (caller) signOutDevice(call, caller.deviceId)
    return EMPTY
  },

  AccountPing(_, call) {
    const { accountId, deviceId, emailId } = call.caller()
    const account = call.data.accounts.get(accountId)!
    const device = call.data.devices.get(deviceId)!
    const email = call.data.emails.get(emailId)!
    if (account.profile && !appearsOffline(account)) account.profile.lastSeen = call.now
    device.lastSeen = email.lastSeen = call.now
    call.data.accounts.put(accountId, account)
    call.data.devices.put(deviceId, device)
    call.data.emails.put(emailId, email)
    return new P.Account.Interval(PING_SECONDS)
  },
} satisfies Partial<Handlers>

/**
 * Replaces the profile of an earlier sign-up with this address and signs out its devices, since it may have been by
 * somebody else.
 */
function replaceSignUp(
  call: Call,
  account: P.Account.Account,
  { name, visibility }: Pick<P.Account.Profile, 'name' | 'visibility'>,
  deviceId: P.Id.DeviceId,
) {
  Object.assign(account.profile!, { name, visibility })
  call.data.accounts.put(account.id!.value, account)
  sendProfileChange(call, account.id!, P.Account.ProfileChange.Name(name!))
  for (const { id, emailId } of call.data.devices.values())
    if (emailId?.value === account.emailId!.value && id!.value !== deviceId.value) signOutDevice(call, id!.value)
}

/** Returns whether a token was mailed to this address. */
function isActivationToken(data: Data, email: P.Account.Email | undefined, token: P.Auth.Token) {
  const tokens = (email && data.logins.get(email.id!.value)?.activateTokens) ?? []
  return tokens.some(known => equalInConstantTime(known, hashToken(token.value)))
}

function mailActivation(call: Call, to: string, token: string) {
  const text = 'Welcome! Open the link to activate your account.'
  call.mail({ to, subject: 'Activate your Mirevo account', text, link: link('/activate', { email: to, token }) })
}

/** Signs in a device and returns its ID and a new token. A device that sends its valid credentials keeps its record. */
function registerDevice(call: Call, email: P.Account.Email, identifier?: P.Auth.DeviceIdentifier) {
  const { data } = call
  const token = newToken()
  const proven = provenDevice(data, identifier)
  const known = proven?.emailId?.value === email.id!.value ? proven.id!.value : undefined
  // Other windows of the same device use the old token, which becomes invalid.
  if (known) call.disconnectDevice(known)
  const id = known ?? data.nextId('device')
  const context = identifier?.IsOfKind('DeviceContext') ? identifier.value : undefined
  if (context) checkTexts(context)
  const device =
    data.devices.get(id) ?? new P.Auth.Device({ id: new P.Id.DeviceId(id), emailId: email.id, created: call.now })
  device.state = P.Common.State.Active()
  device.lastSeen = call.now
  // The client identifies itself as a registered device even if another user is signed in on it, or if another window
  // has renewed its token. Copy the details of that device.
  const described = proven ?? ownDevice(data, email, identifier)
  device.kind ??= context?.deviceKind ?? described?.kind
  device.userAgent ??= context?.userAgent ?? described?.userAgent
  const name = nameOfDevice(device.userAgent?.value)
  if (name) device.name ??= new P.Common.Name(name)
  device.pushToken ??= context?.pushToken
  data.devices.put(id, device)
  data.deviceTokens.put(id, hashToken(token))
  sendDevicesChanged(call, email.id!.value)
  return new P.Auth.DeviceCredentials(new P.Id.DeviceId(id), new P.Auth.DeviceToken(token))
}

function provenDevice(data: Data, identifier?: P.Auth.DeviceIdentifier) {
  if (!identifier?.IsOfKind('DeviceCredentials')) return
  const { deviceId, deviceToken } = identifier.value
  if (equalInConstantTime(data.deviceTokens.get(deviceId.value), hashToken(deviceToken.value)))
    return data.devices.get(deviceId.value)
}

/** Returns the device with the given ID if it belongs to this email address, without checking its token. */
function ownDevice(data: Data, email: P.Account.Email, identifier?: P.Auth.DeviceIdentifier) {
  if (!identifier?.IsOfKind('DeviceCredentials')) return
  const device = data.devices.get(identifier.value.deviceId.value)
  if (device?.emailId?.value === email.id!.value) return device
}

const requester = (email: P.Account.Email, { deviceId, deviceToken }: P.Auth.DeviceCredentials) =>
  new P.Auth.Requester({
    identity: new P.Auth.Identity({ accountId: email.defaultAccountId, emailId: email.id, deviceId }),
    token: deviceToken,
  })

function signedIn(call: Call) {
  try {
    return call.caller()
  } catch {
    return undefined
  }
}

/**
 * Makes the clients of an address reload its devices. There is no event for devices, so this sends an event about the
 * last use of the address.
 */
export function sendDevicesChanged(call: Call, emailId: number) {
  const change = P.Account.EmailChange.LastSeen(call.now)
  const event = new P.Account.EmailEvent({ emailId: new P.Id.EmailId(emailId), change, created: call.now })
  call.sendEvent(accountIdsOf(call.data, emailId), P.Aggregate.BootEvent.Email(event))
}

/** Signs out a device: removes its token and ends its streams. */
export function signOutDevice(call: Call, deviceId: number) {
  const device = call.data.devices.get(deviceId)!
  device.state = P.Common.State.Inactive()
  call.data.devices.put(deviceId, device)
  call.data.deviceTokens.remove(deviceId)
  call.disconnectDevice(deviceId)
  sendDevicesChanged(call, device.emailId!.value)
}
