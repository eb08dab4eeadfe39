import { shallowRef } from 'vue'
import * as P from '#protocol'
import { LocatedError, logError } from '../util/errors.ts'
import { type QualifiedRequester, RequesterStorage, storeRequester } from './requesterStorage.ts'

/** Credentials of the signed-in user. */
export const requester = shallowRef<QualifiedRequester | null>(null)

/** Identifies the owner of stored drafts and unsent messages: a user, for the duration of one sign-in. */
export interface Session {
  emailId: number
  /** Increases with each sign-in. */
  deviceId: number
}
export const sessionOf = ({ identity }: QualifiedRequester): Session => ({
  emailId: identity.emailId.value,
  deviceId: identity.deviceId.value,
})

/** The server's record of this device. */
export const currentDevice = shallowRef<P.Auth.Device | null>(null)

/** Returns the requester for an authenticated call: the active profile, or another profile of the user. */
export function getRequester(accountId?: number): QualifiedRequester {
  if (!requester.value) throw new LocatedError('getRequester', 'Requester is null.')
  RequesterStorage.assertIsQualifiedRequester(requester.value)
  if (accountId === undefined) return requester.value
  const identity = new P.Auth.Identity({ ...requester.value.identity, accountId: new P.Id.AccountId(accountId) })
  return new P.Auth.Requester({ ...requester.value, identity }) as QualifiedRequester
}

export function setRequester(received: P.Auth.Requester | null): void {
  if (received) RequesterStorage.assertIsQualifiedRequester(received)
  storeRequester(received).catch(logError)
  requester.value = received
}
