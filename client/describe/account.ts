import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { EventDescription } from './description.ts'

export const describeAccountChange: (change: P.Account.AccountChange, accountId: AnyId) => Promise<EventDescription> =
  unbuilt
export const describeProfileChange: (change: P.Account.ProfileChange, accountId: AnyId) => Promise<EventDescription> =
  unbuilt
export const describeBlockedChange: (change: P.Account.BlockedChange) => EventDescription = unbuilt
export const describeFriendChange: (event: P.Account.FriendEvent) => Promise<EventDescription> = unbuilt
export const describeGroupsChange: (event: P.Account.GroupsEvent) => Promise<EventDescription> = unbuilt
export const describeGroupListChange: (event: P.Account.GroupListEvent) => EventDescription = unbuilt
