import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import { LocatedError } from '../util/errors.ts'

type Identity = P.Auth.Identity & Required<Pick<P.Auth.Identity, 'accountId' | 'deviceId' | 'emailId'>>
/** One with which calls can be made. */
export type QualifiedRequester = P.Auth.Requester & { identity: Identity; token: P.Auth.DeviceToken }

/** The credentials that outlive the page. */
export class RequesterStorage {
  static isQualifiedRequester(requester: P.Auth.Requester): requester is QualifiedRequester {
    const { identity, token } = requester
    return Boolean(identity?.accountId && identity.emailId && identity.deviceId && token)
  }
  static assertIsQualifiedRequester(requester: P.Auth.Requester): asserts requester is QualifiedRequester {
    if (!RequesterStorage.isQualifiedRequester(requester))
      throw new LocatedError('assertIsQualifiedRequester', 'Requester lacks required fields.')
  }
  /** Null also for a record that is damaged. */
  static retrieveStoredRequester: () => QualifiedRequester | null = unbuilt
  /** Null forgets the credentials and the device. */
  static storeRequester: (requester: QualifiedRequester | null) => Promise<void> = unbuilt
}
export const { retrieveStoredRequester, storeRequester } = RequesterStorage
