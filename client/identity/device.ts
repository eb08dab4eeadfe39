import * as P from '#protocol'
import { dateOf, toSecondClock } from '../util/dates.ts'
import { writeSecret } from './secrets.ts'
import { createSessionCheck, parseRecord, readRecord } from './storedRecord.ts'

const { Device, DeviceContext, DeviceCredentials, DeviceIdentifier, DeviceKind, DeviceToken, PushToken, UserAgent } =
  P.Auth
const { State } = P.Common

/** Returns the stored record of this device. */
export function retrieveStoredDevice(): P.Auth.Device | null {
  const record = readRecord('device')
  if (!record) return null
  const { text, number } = record
  const as = <V, T>(value: V | undefined, wrap: (value: V) => T) => (value === undefined ? undefined : wrap(value))
  const seconds = (name: string) => {
    const date = new Date(text(name) ?? Number.NaN)
    return Number.isNaN(date.getTime()) ? undefined : toSecondClock(date)
  }
  return new Device({
    created: seconds('created'),
    emailId: as(number('emailId'), id => new P.Id.EmailId(id)),
    id: as(number('id'), id => new P.Id.DeviceId(id)),
    kind: as(text('kind'), parseDeviceKind),
    lastSeen: seconds('lastSeen'),
    name: as(text('name'), name => new P.Common.Name(name)),
    pushToken: as(text('pushToken'), token => PushToken.Firebase(new P.TorvelRuntime.TorvelString(token))),
    state: text('state') === 'inactive' ? State.Inactive() : State.Active(),
    token: as(text('token'), token => new DeviceToken(token)),
    userAgent: as(text('userAgent'), agent => new UserAgent(agent)),
  })
}

export function storeDevice(device: P.Auth.Device | null): Promise<void> {
  if (!device) return writeSecret('device', null, createSessionCheck())
  const record = {
    created: dateOf(device.created)?.toISOString(),
    emailId: device.emailId?.value,
    id: device.id?.value,
    kind: device.kind && serializeDeviceKind(device.kind),
    lastSeen: dateOf(device.lastSeen)?.toISOString(),
    name: device.name?.value,
    pushToken: device.pushToken?.value.value,
    state: device.state?.IsOfKind('Inactive') ? 'inactive' : 'active',
    token: device.token?.value,
    userAgent: device.userAgent?.value,
  }
  return writeSecret('device', JSON.stringify(record), createSessionCheck())
}

export function serializeDeviceKind(kind: P.Auth.DeviceKind): string {
  const record = kind.Match<{ kind: string; token?: string }>({
    Android: ({ token }) => ({ kind: 'android', token: token?.value }),
    Desktop: () => ({ kind: 'desktop' }),
    Ios: ({ token }) => ({ kind: 'ios', token: token?.value }),
    Mobile: () => ({ kind: 'mobile' }),
  })
  return JSON.stringify(record)
}

export function parseDeviceKind(text: string): P.Auth.DeviceKind | undefined {
  const record = parseRecord(text)
  const kind = record?.text('kind')
  if (kind === 'desktop') return DeviceKind.Desktop()
  if (kind === 'mobile') return DeviceKind.Mobile()
  const token = record?.text('token')
  if (token === undefined) return
  const given = { token: new P.TorvelRuntime.TorvelString(token) }
  if (kind === 'android') return DeviceKind.Android(new P.Auth.Android(given))
  if (kind === 'ios') return DeviceKind.Ios(new P.Auth.Ios(given))
}

const userAgent = () => globalThis.navigator?.userAgent ?? ''

export function currentDeviceKind(): P.Auth.DeviceKind | undefined {
  if (/Android|iPhone|iPad|Mobile/.test(userAgent())) return DeviceKind.Mobile()
  if (/Windows|Macintosh|Linux|CrOS/.test(userAgent())) return DeviceKind.Desktop()
}

export const currentDeviceRecord = (): P.Auth.Device =>
  new Device({ kind: currentDeviceKind(), name: new P.Common.Name(''), userAgent: new UserAgent(userAgent()) })

/** Returns the credentials of a device that the server has registered, or the description of a new device. */
export function toDeviceIdentifier(device: P.Auth.Device | null): P.Auth.DeviceIdentifier {
  const { id, token, kind: deviceKind, pushToken, userAgent: agent } = device ?? currentDeviceRecord()
  return id && token
    ? DeviceIdentifier.DeviceCredentials(new DeviceCredentials(id, token))
    : DeviceIdentifier.DeviceContext(new DeviceContext({ deviceKind, pushToken, userAgent: agent }))
}
