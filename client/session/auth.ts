import { defineStore } from 'pinia'
import { ref } from 'vue'
import * as P from '#protocol'
import { getRouter } from '../navigation/router.ts'
import { HOME_ROUTE_NAME } from '../navigation/routes.ts'
import { currentDeviceRecord, retrieveStoredDevice, storeDevice, toDeviceIdentifier } from '../identity/device.ts'
import { hashPassword } from '../identity/password.ts'
import { currentDevice as device, getRequester, requester, setRequester } from '../identity/requester.ts'
import { RequesterStorage } from '../identity/requesterStorage.ts'
import { sendWithRetry } from '../requests/retry.ts'
import { resetAfterSignOut } from '../stores/resetStores.ts'
import { invalidatedDeviceToken, isStarting } from './phase.ts'
import { beginSession, initializeApp, isRefusal } from './session.ts'
import { socketConnection } from './socket.ts'
import { withDeadline } from '../util/deadline.ts'
import { isConnectionLoss } from '../util/describeError.ts'
import { LocatedError, logError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { registerReset } from '../stores/resetStores.ts'

/** Time limit for signing in or up, in milliseconds. */
export const AUTH_DEADLINE = 10_000
/** Maximum time that signing out waits for the server, in milliseconds. */
const SIGN_OUT_TIMEOUT = 1000

/** The signed-in user, and the operations to sign in, up and out. */
export const useAuthStore = defineStore('auth', () => {
  const landingEmail = ref('')
  const activationEmail = ref('')
  /** Whether a refused sign-in was retried as a new device, which happens only once per page load. */
  let hasRetried = false

  const signIn = (email: string, password: string): Promise<void> =>
    signInWith('Auth/signIn', async () => askForRequester(email, P.Account.SignInKind.Password(await digest(password))))

  const signInWithOneTimeCode = (email: string, code: string): Promise<void> =>
    signInWith('Auth/signInWithOneTimeCode', () =>
      askForRequester(email, P.Account.SignInKind.OneTimeToken(new P.Auth.Token(code))),
    )

  async function signInWith(errorLocation: string, ask: () => Promise<P.Auth.Requester>): Promise<void> {
    const attempt = async () => {
      const received = await ask()
      setRequester(received)
      await beginSession(received)
      // `replace` keeps the browser's back button from returning to a form or a used code.
      await getRouter().replace({ name: HOME_ROUTE_NAME })
    }
    const work = async () => {
      try {
        await attempt()
      } catch (error) {
        if (hasRetried || !isRefusal(error)) throw error
        console.log('CALLED INVALIDATE CREDENTIALS FROM SIGN IN WRAPPER')
        invalidateCredentials()
        hasRetried = true
        await signInWith(errorLocation, ask)
        logError(error)
      } finally {
        isStarting.value = false
      }
    }
    await withDeadline(work, AUTH_DEADLINE, { errorLocation })
  }

  async function activateAccount(email: string, token: string): Promise<void> {
    const received = await askForRequester(email, P.Account.SignInKind.ActivateToken(new P.Auth.Token(token)))
    await authenticate(received, true)
  }

  function signUp(
    email: string,
    name: string,
    password: string,
    activateToken: string,
    friendAccountId?: P.Id.AccountId,
  ): Promise<void> {
    const work = async () => {
      const thisDevice = currentDeviceRecord()
      const { value: received } = await P.AccountSignUp(
        new P.Account.SignUpInput({
          activateToken: activateToken ? new P.Auth.Token(activateToken) : undefined,
          deviceIdentifier: toDeviceIdentifier(thisDevice),
          emailAddress: new P.Common.EmailAddress(email),
          friendAccountId,
          name: new P.Common.Name(name),
          password: await digest(password),
          visibility: P.Common.Visibility.Public(),
        }),
      )
      if (received instanceof P.Auth.DeviceCredentials) {
        const { deviceId: id, deviceToken: token } = received
        invalidateCredentials()
        storeDevice(Object.assign(thisDevice, { id, token })).catch(logError)
        activationEmail.value = email
        await getRouter().push('/mustActivate')
      } else {
        setRequester(received)
        await authenticate(received, true)
        await getRouter().push({ name: HOME_ROUTE_NAME })
      }
    }
    return withDeadline(work, AUTH_DEADLINE, { errorLocation: 'Auth/signUp' })
  }

  /**
   * Signs the user out. If the server refuses, the session remains. If it doesn't respond, signs out locally and
   * notifies the server later.
   */
  async function signOut(): Promise<void> {
    if (!requester.value) throw new LocatedError('Auth/signOut', 'No requester.  User does not appear to be signed in.')
    const ended = endSession(requester.value)
    ended.catch(logError)
    await Promise.race([ended, new Promise(resolve => setTimeout(resolve, SIGN_OUT_TIMEOUT))])
    invalidateCredentials()
    socketConnection.stop()
    await initializeApp(null)
    resetAfterSignOut()
    await getRouter().push('/signIn')
  }

  async function authenticate(received: P.Auth.Requester, force: boolean): Promise<void> {
    RequesterStorage.assertIsQualifiedRequester(received)
    await initializeApp(received, true, force)
  }

  const invalidateCredentials = (): void => setRequester(null)

  async function changePassword(password: string): Promise<void> {
    const change = P.Account.EmailChange.Password(await digest(password))
    await sendWithRetry(() => changeOwnEmail(change))
  }
  /** Requests an email with a link that deletes the account. The token is empty, since the server creates it. */
  const requestDeletion = async (): Promise<void> => void (await changeOwnEmail(deletionPending('')))
  /** Deletes the account. Needs only the emailed token, since the user can no longer sign in. */
  async function confirmDeletion(token: string): Promise<void> {
    const { change } = await P.AccountChangeEmail(new P.Account.ChangeEmailInput({ change: deletionPending(token) }))
    if (!change?.IsOfKind('State') || !change.value.IsOfKind('Deleted'))
      throw new LocatedError('Auth/confirmDeletion', 'The account was not deleted.')
  }

  async function updateDevice(deviceId: AnyId, change: P.Auth.DeviceChange): Promise<void> {
    const id = new P.Id.DeviceId(idValue(deviceId))
    await P.AccountChangeDevice(new P.Account.ChangeDeviceInput({ change, deviceId: id, requester: getRequester() }))
    if (device.value?.id?.value !== id.value || change.IsOfKind('Create')) return
    const field = { LastSeen: 'lastSeen', Name: 'name', PushToken: 'pushToken', State: 'state' }[
      change.is as 'LastSeen' | 'Name' | 'PushToken' | 'State'
    ]
    device.value = new P.Auth.Device({ ...device.value, [field]: change.value })
    await storeDevice(device.value)
  }

  /** Requests a new activation link, which the server sends instead of a code until the address is activated. */
  async function resendActivation(email: string): Promise<void> {
    await P.AccountRequestOneTimeCode(new P.Common.EmailAddress(email))
  }

  function $reset() {
    requester.value = null
    landingEmail.value = ''
    activationEmail.value = ''
    invalidatedDeviceToken.value = false
  }
  return {
    requester,
    device,
    landingEmail,
    activationEmail,
    invalidatedDeviceToken,
    signIn,
    signInWithOneTimeCode,
    activateAccount,
    signUp,
    signOut,
    authenticate,
    setRequester,
    invalidateCredentials,
    changePassword,
    requestDeletion,
    confirmDeletion,
    updateDevice,
    resendActivation,
    $reset,
  }
})

registerReset('newSession', useAuthStore)

const digest = async (password: string) => new P.Auth.Password(await hashPassword(password))

const deletionPending = (token: string) =>
  P.Account.EmailChange.State(P.Account.EmailState.DeletionPending(new P.Auth.Token(token)))

function changeOwnEmail(change: P.Account.EmailChange) {
  const requester = getRequester()
  const { emailId } = requester.identity
  return P.AccountChangeEmail(new P.Account.ChangeEmailInput({ change, emailId, requester }))
}

/**
 * Ends a session on the server. Retries on each new connection until the server responds, since only this page still
 * knows the session.
 */
const endSession = (left: P.Auth.Requester): Promise<unknown> =>
  P.AccountSignOut(left).catch(error => {
    if (!isConnectionLoss(error)) throw error
    return endSession(left)
  })

const askForRequester = (email: string, signInKind: P.Account.SignInKind) =>
  P.AccountSignIn(
    new P.Account.SignInInput({
      deviceIdentifier: toDeviceIdentifier(retrieveStoredDevice()),
      emailAddress: new P.Common.EmailAddress(email),
      signInKind,
    }),
  )
