import { defineStore } from 'pinia'
import * as P from '#protocol'
import { assertIsQualifiedDevice, Device } from '../model/device.ts'
import { getRequester } from '../identity/requester.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { entityStore, setAll } from './entityStore.ts'
import { read, sendWithRetry } from '../requests/retry.ts'
import { registerReset } from './resetStores.ts'

/** The devices on which the user has signed in. */
export const useDeviceStore = defineStore('device', () => {
  const { map: devices, ops } = entityStore('Device', { check: assertIsQualifiedDevice, model: Device, create: 'drop' })

  async function changeDevice(id: AnyId, change: P.Auth.DeviceChange): Promise<void> {
    const deviceId = new P.Id.DeviceId(idValue(id))
    const input = new P.Account.ChangeDeviceInput({ change, deviceId, requester: getRequester() })
    const event = await sendWithRetry(() => P.AccountChangeDevice(input))
    if (event.deviceId && event.change) ops.applyDeviceChange(event.deviceId, event.change)
  }
  async function requestDevices(): Promise<void> {
    const listed = new Set(
      setAll((await read(P.AccountGetDevices, getRequester())).values, ops.setDevice).map(({ id }) => id),
    )
    for (const id of devices.keys()) if (!listed.has(id)) devices.delete(id)
  }
  /** Reloads the devices if there are any, since another device may have changed them. */
  async function refresh(): Promise<void> {
    if (devices.size) await requestDevices()
  }

  const $reset = () => devices.clear()
  return { devices, ...ops, changeDevice, requestDevices, refresh, $reset }
})

registerReset('newSession', useDeviceStore)
