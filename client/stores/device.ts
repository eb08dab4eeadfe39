import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { assertIsQualifiedDevice, Device } from '../model/device.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { entityStore } from './core.ts'

/** The devices on which the user has signed in. */
export const useDeviceStore = defineStore('device', () => {
  const { map: devices, ops } = entityStore('Device', { check: assertIsQualifiedDevice, model: Device, create: 'drop' })
  const changeDevice: (id: AnyId, change: P.Auth.DeviceChange) => Promise<void> = unbuilt
  const requestDevices: () => Promise<void> = unbuilt
  const $reset = () => devices.clear()
  return { devices, ...ops, changeDevice, requestDevices, $reset }
})
