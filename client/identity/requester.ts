import { shallowRef } from 'vue'
import * as P from '#protocol'
import { LocatedError, logError } from '../util/errors.ts'
import { type QualifiedRequester, RequesterStorage, storeRequester } from './requesterStorage.ts'

/** Who is signed in. */
export const requester = shallowRef<QualifiedRequester | null>(null)

/** Whom the texts that a page keeps belong to: a person, from one sign-in to the next. */
export interface Session {
  emailId: number
  /** Each sign-in brings a new one, with a higher number. */
  deviceId: number
}
export const sessionOf = ({ identity }: QualifiedRequester): Session => ({
  emailId: identity.emailId.value,
  deviceId: identity.deviceId.value,
})

/** The device of this page, as the server knows it. */
export const ownDevice = shallowRef<P.Auth.Device | null>(null)

/** Every authenticated call takes its requester from here: the active profile, or another one of the user's. */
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
