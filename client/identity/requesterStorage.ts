import * as P from '#protocol'
import { LocatedError } from '../util/errors.ts'
import { currentDeviceRecord, storeDevice } from './device.ts'
import { readSecret, writeSecret } from './secrets.ts'
import { isStillOurs, readRecord } from './storedRecord.ts'

type Identity = P.Auth.Identity & Required<Pick<P.Auth.Identity, 'accountId' | 'deviceId' | 'emailId'>>
/** A requester with all that a call needs. */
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
  static retrieveStoredRequester(): QualifiedRequester | null {
    const record = readRecord('requester')
    const [accountId, deviceId, emailId] = ['accountId', 'deviceId', 'emailId'].map(name => record?.number(name))
    const token = record?.text('token')
    if (accountId === undefined || deviceId === undefined || emailId === undefined || token === undefined) return null
    const identity = new P.Auth.Identity({
      accountId: new P.Id.AccountId(accountId),
      deviceId: new P.Id.DeviceId(deviceId),
      emailId: new P.Id.EmailId(emailId),
    })
    return new P.Auth.Requester({ identity, token: new P.Auth.DeviceToken(token) }) as QualifiedRequester
  }
  /** Null forgets the credentials and the device. Those that a window has already are not written again. */
  static async storeRequester(requester: QualifiedRequester | null): Promise<void> {
    if (!requester) {
      // The device first: the credentials tell whose it is.
      await Promise.all([storeDevice(null), writeSecret('requester', null, isStillOurs())])
      return
    }
    const { identity, token } = requester
    const record = JSON.stringify({
      accountId: identity.accountId.value,
      deviceId: identity.deviceId.value,
      emailId: identity.emailId.value,
      token: token.value,
    })
    if (record === readSecret('requester')) return
    const device = Object.assign(currentDeviceRecord(), { id: identity.deviceId, token })
    await Promise.all([writeSecret('requester', record), storeDevice(device)])
  }
}
export const { retrieveStoredRequester, storeRequester } = RequesterStorage
