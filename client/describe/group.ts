import type * as P from '#protocol'
import type { Group } from '../model/group/group.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { EventDescription } from './description.ts'

export const describeGroupChange: (change: P.Group.GroupChange, group: Group) => Promise<EventDescription> = unbuilt
export const describeGroupProfileChange: (groupId: AnyId, change: P.Group.ProfileChange) => Promise<EventDescription> =
  unbuilt
export const describeMemberChange: (
  change: P.Group.MemberChange,
  group: Group,
  accountId: AnyId,
) => Promise<EventDescription> = unbuilt
export const describeRoleChange: (
  change: P.Group.RoleChange,
  group: Group,
  roleId: AnyId,
) => Promise<EventDescription> = unbuilt
