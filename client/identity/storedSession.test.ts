import { beforeEach, describe, expect, it, vi } from 'vitest'
import * as P from '#protocol'
import { requesterOf } from '../testing.ts'
import {
  parseDeviceKind,
  retrieveStoredDevice,
  serializeDeviceKind,
  storeDevice,
  toDeviceIdentifier,
} from './device.ts'
import { hashPassword } from './password.ts'
import { retrieveStoredRequester, storeRequester } from './requesterStorage.ts'
import { loadSecrets, readSecret, writeSecret } from './secrets.ts'

const { DeviceKind, DeviceToken } = P.Auth
const text = (value: string) => new P.TorvelRuntime.TorvelString(value)
const record = { accountId: 1, deviceId: 2, emailId: 3, token: 'secret' }
const requester = requesterOf()

beforeEach(() => storeRequester(null))

describe('the stored requester', () => {
  it('is restored and removed together with its device', async () => {
    await storeRequester(requester)
    expect(JSON.parse(readSecret('requester')!)).toEqual(record)
    expect(retrieveStoredRequester()).toEqual(requester)
    expect(toDeviceIdentifier(retrieveStoredDevice()).value).toEqual(
      new P.Auth.DeviceCredentials(new P.Id.DeviceId(2), new DeviceToken('secret')),
    )
    await storeRequester(null)
    expect([readSecret('requester'), readSecret('device')]).toEqual([null, null])
    expect(toDeviceIdentifier(retrieveStoredDevice()).is).toBe('DeviceContext')
  })

  it('is not changed by a window with an older session', async () => {
    const vault: Record<string, string> = {}
    const save = vi.fn(async (name: string, secret: string | null) => {
      if (secret === null) delete vault[name]
      else vault[name] = secret
    })
    await loadSecrets({ load: async () => ({ ...vault }), save })
    await storeRequester(requester)
    save.mockClear()
    await storeRequester(requester)
    expect(save).not.toHaveBeenCalled()

    const others = { requester: JSON.stringify({ ...record, token: "somebody else's" }), device: '{}' }
    Object.assign(vault, others)
    await storeDevice(new P.Auth.Device({ token: requester.token }))
    await storeRequester(null)
    expect(vault).toEqual(others)
    expect(retrieveStoredRequester()).toBeNull()

    // Another window has switched to another profile of the same session.
    await storeRequester(requester)
    vault.requester = JSON.stringify({ ...record, accountId: 9 })
    await storeRequester(null)
    expect(vault).toEqual({})
  })

  it.each([
    ['invalid JSON', '{'],
    ['null', 'null'],
    ['a string in place of a number', JSON.stringify({ ...record, emailId: '3' })],
    ['no token', JSON.stringify({ ...record, token: undefined })],
  ])('is ignored if it contains %s', async (_, stored) => {
    await writeSecret('requester', stored)
    expect(retrieveStoredRequester()).toBeNull()
  })
})

describe('the stored device', () => {
  it('is restored with all of its fields', async () => {
    const device = new P.Auth.Device({
      created: new P.Torvel.SecondClock(1n),
      emailId: new P.Id.EmailId(3),
      id: new P.Id.DeviceId(2),
      kind: DeviceKind.Ios(new P.Auth.Ios({ token: text('phone') })),
      lastSeen: new P.Torvel.SecondClock(1_800_000_000n),
      name: new P.Common.Name('Pocket'),
      pushToken: P.Auth.PushToken.Firebase(text('push')),
      state: P.Common.State.Inactive(),
      token: new DeviceToken('secret'),
      userAgent: new P.Auth.UserAgent('Browser'),
    })
    await storeDevice(device)
    expect(JSON.parse(readSecret('device')!)).toMatchObject({ created: '1970-01-01T00:00:01.000Z', state: 'inactive' })
    expect(retrieveStoredDevice()).toEqual(device)
  })

  it('omits invalid fields', async () => {
    await writeSecret('device', JSON.stringify({ id: '2', created: 'soon', kind: 'desktop', name: 'Desk' }))
    const readable = { name: new P.Common.Name('Desk'), state: P.Common.State.Active() }
    expect(retrieveStoredDevice()).toEqual(new P.Auth.Device(readable))
  })

  it.each([
    ['{"kind":"desktop"}', DeviceKind.Desktop()],
    ['{"kind":"mobile"}', DeviceKind.Mobile()],
    ['{"kind":"android","token":"t"}', DeviceKind.Android(new P.Auth.Android({ token: text('t') }))],
    ['{"kind":"android"}', undefined],
    ['{"kind":"toaster","token":"t"}', undefined],
    ['{}', undefined],
  ])('stores its kind as %s', (json, kind) => {
    expect(parseDeviceKind(json)).toEqual(kind)
    if (kind) expect(serializeDeviceKind(kind)).toBe(json)
  })
})

it('hashes passwords', async () => {
  expect(await hashPassword('pässword')).toBe('NHgme1YSeRtAmIkGs6eJfrarUB4EuV7TL5nQr99mnZw=')
})
