import { type Device, DeviceKind } from '#client/model/device.ts'
import type { MetaFieldData } from '#ui/kit/lists/metaField.ts'

export const DEVICE_KIND_LABELS: Record<DeviceKind, MetaFieldData> = {
  [DeviceKind.Android]: { icon: 'fa-brands fa-android', text: 'Device Kind: Android' },
  [DeviceKind.Desktop]: { icon: 'desktop', text: 'Device Kind: Desktop' },
  [DeviceKind.IOS]: { icon: 'fa-brands fa-apple', text: 'Device Kind: iOS' },
  [DeviceKind.Mobile]: { icon: 'mobile', text: 'Device Kind: Mobile' },
  [DeviceKind.Unknown]: { icon: 'question', text: 'Device Kind: Unknown' },
}

/** Returns the active devices, most recently seen first. */
export const listedDevices = (devices: Iterable<Device>) =>
  [...devices]
    .filter(({ state }) => state.isActive)
    .sort((a, b) => (b.lastSeen?.getTime() ?? -1) - (a.lastSeen?.getTime() ?? -1))
