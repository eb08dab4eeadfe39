import * as P from '#protocol'
import { refuse } from '../refusal.ts'
import { checkTexts } from '../texts.ts'
import { stamp } from './events.ts'
import type { Handlers } from './handler.ts'
import { signOutDevice, sendDevicesChanged } from './signIn.ts'

export const deviceCalls = {
  AccountGetDevices(_, call) {
    const { emailId } = call.caller()
    return new P.Auth.Devices(
      call.data.devices
        .values()
        .filter(({ emailId: owner, state }) => owner?.value === emailId && state?.IsOfKind('Active')),
    )
  },

  AccountChangeDevice({ deviceId, change }, call) {
    const { emailId } = call.caller()
    const device = deviceId && call.data.devices.get(deviceId.value)
    if (device?.emailId?.value !== emailId) throw refuse.notFound('No such device')
    // Create the event first: it contains the caller, whose own device may be signed out below.
    const event = new P.Auth.DeviceEvent({ deviceId, change, ...stamp(call) })
    if (change?.IsOfKind('Name')) {
      checkTexts(change)
      device.name = change.value
      call.data.devices.put(deviceId!.value, device)
      sendDevicesChanged(call, emailId)
    } else if (change?.IsOfKind('State') && change.value.IsOfKind('Inactive')) {
      signOutDevice(call, deviceId!.value)
    } else throw refuse.usage('Clients can only rename a device or sign it out')
    return event
  },
} satisfies Partial<Handlers>
