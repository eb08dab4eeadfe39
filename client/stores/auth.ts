import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import type * as P from '#protocol'
import type { QualifiedRequester } from '../session/requesterStorage.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

export const AUTH_DEADLINE = 10_000

/** Who is signed in, and the ways in and out. */
export const useAuthStore = defineStore('auth', () => {
  const requester = shallowRef<QualifiedRequester | null>(null)
  const device = shallowRef<P.Auth.Device | null>(null)
  const landingEmail = ref('')
  const activationEmail = ref('')
  const invalidatedDeviceToken = ref(false)

  const signIn: (email: string, password: string) => Promise<void> = unbuilt
  const signInWithOneTimeCode: (email: string, code: string) => Promise<void> = unbuilt
  const activateAccount: (email: string, token: string) => Promise<void> = unbuilt
  const signUp: (
    email: string,
    name: string,
    password: string,
    activateToken: string,
    friendAccountId?: P.Id.AccountId,
  ) => Promise<void> = unbuilt
  const signOut: () => Promise<void> = unbuilt
  const authenticate: (requester: P.Auth.Requester, force: boolean) => Promise<void> = unbuilt
  const setRequester: (requester: P.Auth.Requester | null) => void = unbuilt
  const invalidateCredentials = () => setRequester(null)
  const changePassword: (password: string) => Promise<void> = unbuilt
  const updateDevice: (deviceId: AnyId, change: P.Auth.DeviceChange) => Promise<void> = unbuilt
  const resendActivation: (email: string) => Promise<void> = unbuilt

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
    updateDevice,
    resendActivation,
    $reset,
  }
})
