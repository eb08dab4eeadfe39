import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'

/** This device, as the server knows it. */
export const retrieveStoredDevice: () => P.Auth.Device | null = unbuilt
export const storeDevice: (device: P.Auth.Device | null) => Promise<void> = unbuilt

export const serializeDeviceKind: (kind: P.Auth.DeviceKind) => string = unbuilt
export const parseDeviceKind: (text: string) => P.Auth.DeviceKind | undefined = unbuilt

export const currentDeviceKind: () => P.Auth.DeviceKind | undefined = unbuilt
export const currentDeviceRecord: () => P.Auth.Device = unbuilt
export const toDeviceIdentifier: (device: P.Auth.Device | null) => P.Auth.DeviceIdentifier = unbuilt
