import type * as P from '#protocol'
import { dateOf } from '../util/dates.ts'
import {
  applyChangeHandler,
  type ChangeHandlers,
  EntityModel,
  type Qualified,
  type RecordCheck,
  recordCheck,
  setValue,
  throwOnChange,
  update,
} from './entity.ts'
import { EntityState } from './values/state.ts'

export const assertIsQualifiedDevice: RecordCheck<P.Auth.Device, 'id'> = recordCheck('Device', ['id'])

export enum DeviceKind {
  Android = 0,
  Desktop = 1,
  IOS = 2,
  Mobile = 3,
  Unknown = 4,
}
const KINDS = {
  Android: DeviceKind.Android,
  Desktop: DeviceKind.Desktop,
  Ios: DeviceKind.IOS,
  Mobile: DeviceKind.Mobile,
}

/** A device on which the user has signed in. */
export class Device extends EntityModel<P.Id.DeviceId> {
  hasPushToken: boolean
  kind: DeviceKind
  lastSeen: Date | null
  name: string
  state: EntityState
  constructor(record: Qualified<P.Auth.Device, 'id'>) {
    super(record.id)
    this.hasPushToken = record.pushToken !== undefined
    this.kind = record.kind ? KINDS[record.kind.is] : DeviceKind.Unknown
    this.lastSeen = dateOf(record.lastSeen)
    this.name = record.name?.value ?? ''
    this.state = new EntityState(record.state)
  }
  applyChange(change: P.Auth.DeviceChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
}

const changeHandlers: ChangeHandlers<Device, P.Auth.DeviceChange> = {
  LastSeen: (device, seconds) => {
    device.lastSeen = dateOf(seconds)
  },
  Name: setValue('name'),
  PushToken: device => {
    device.hasPushToken = true
  },
  State: update('state'),
  Create: throwOnChange('Device/applyChange', 'Create changes should not be applied to an existing device.'),
}
