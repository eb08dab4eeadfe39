import * as P from '#protocol'
import { LocatedError } from '../util/errors.ts'
import { currentDeviceRecord, storeDevice } from './device.ts'
import { readSecret, writeSecret } from './secrets.ts'
import { createSessionCheck, readRecord } from './storedRecord.ts'

type Identity = P.Auth.Identity & Required<Pick<P.Auth.Identity, 'accountId' | 'deviceId' | 'emailId'>>
/** A requester with all fields that an authenticated call needs. */
export type QualifiedRequester = P.Auth.Requester & { identity: Identity; token: P.Auth.DeviceToken }

/** Stores the credentials across page loads. */
export class RequesterStorage {
  static isQualifiedRequester(requester: P.Auth.Requester): requester is QualifiedRequester {
    const { identity, token } = requester
    return Boolean(identity?.accountId && identity.emailId && identity.deviceId && token)
  }
  static assertIsQualifiedRequester(requester: P.Auth.Requester): asserts requester is QualifiedRequester {
    if (!RequesterStorage.isQualifiedRequester(requester))
      throw new LocatedError('assertIsQualifiedRequester', 'Requester lacks required fields.')
  }
  /** Returns null if the record is missing or damaged. */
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
  /** Stores the credentials, unless this window has stored them already. Null removes them and the device. */
  static async storeRequester(requester: QualifiedRequester | null): Promise<void> {
    if (!requester) {
      // Remove the device first: `createSessionCheck` reads the credentials, which the second call removes.
      await Promise.all([storeDevice(null), writeSecret('requester', null, createSessionCheck())])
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
