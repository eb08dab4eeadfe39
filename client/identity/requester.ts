import { shallowRef } from 'vue'
import type * as P from '#protocol'
import { LocatedError, logError } from '../util/errors.ts'
import { type QualifiedRequester, RequesterStorage, storeRequester } from './requesterStorage.ts'

/** Who is signed in. */
export const requester = shallowRef<QualifiedRequester | null>(null)

/** The device of this page, as the server knows it. */
export const ownDevice = shallowRef<P.Auth.Device | null>(null)

/** Every authenticated call takes its requester from here. */
export function getRequester(): QualifiedRequester {
  if (!requester.value) throw new LocatedError('getRequester', 'Requester is null.')
  RequesterStorage.assertIsQualifiedRequester(requester.value)
  return requester.value
}

export function setRequester(received: P.Auth.Requester | null): void {
  if (received) RequesterStorage.assertIsQualifiedRequester(received)
  storeRequester(received).catch(logError)
  requester.value = received
}
