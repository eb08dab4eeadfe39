import type * as P from '#protocol'
import type { Group } from '../model/group/group.ts'
import { groupChatRoute } from '../navigation/routes.ts'
import type { AnyId } from '../util/ids.ts'
import { describeAttachmentsChange } from './attachments.ts'
import { describeChatChange } from './chat.ts'
import { describeCreatableChange, describeCreatablesChange } from './creatables.ts'
import { type Described, describe, type EventDescription, undescribed } from './description.ts'
import { resolveAccountName, resolveGroupName } from './names.ts'
import { groupRoute } from './routes.ts'
import { describeGroupProfileFieldChange, describeStateChange, PROFILE_FIELDS, VISIBILITIES } from './sentences.ts'

const capitalize = true

export async function describeGroupChange(change: P.Group.GroupChange, group: Group): Promise<EventDescription> {
  return change.Match<Described>({
    Attachments: async attachments => describeAttachmentsChange(attachments, await resolveGroupName(group.id)),
    Chat: async event => {
      const chat = `${await resolveGroupName(group.id, { capitalize })}'s chat`
      return describeChatChange(group, event.change, chat, groupChatRoute(group.id))
    },
    Create: async () => describe('GroupCreate', `${await resolveGroupName(group.id)} was created.`),
    Creatable: event => describeCreatableChange(event, group),
    Creatables: creatables => describeCreatablesChange(creatables, group),
    Member: event => describeMemberChange(event.change, group, event.accountId),
    Profile: profile => describeGroupProfileChange(group.id, profile),
    Role: event => describeRoleChange(event.change, group, event.roleId),
    Library: undescribed,
    Post: undescribed,
  })
}

const STATES = { Active: 'activated', Inactive: 'deactivated' }

export async function describeGroupProfileChange(
  groupId: AnyId,
  change: P.Group.ProfileChange,
): Promise<EventDescription> {
  const field = (kind: keyof typeof PROFILE_FIELDS, value?: string) =>
    describeGroupProfileFieldChange(`Profile${kind}`, groupId, PROFILE_FIELDS[kind], undefined, value)
  const group = () => resolveGroupName(groupId, { capitalize })
  return change.Match<Described>({
    Cover: () => field('Cover'),
    CoverColor: () => field('CoverColor'),
    Description: () => field('Description'),
    Links: () => field('Links'),
    Name: ({ value }) => describe('ProfileName', `One of your groups has been renamed to "${value}".`),
    Picture: () => field('Picture'),
    State: async state => describe('ProfileState', `${await group()} has been ${STATES[state.is]}.`),
    StatusMessage: ({ value }) => field('StatusMessage', value),
    Visibility: async visibility =>
      describe('ProfileVisibility', `${await group()} is now ${VISIBILITIES[visibility.is]}.`),
  })
}

export async function describeMemberChange(
  change: P.Group.MemberChange,
  group: Group,
  accountId: AnyId,
): Promise<EventDescription> {
  const member = await resolveAccountName(accountId, { capitalize })
  const groupName = await resolveGroupName(group.id)
  const route = groupRoute('group:members', group.id)
  return change.Match({
    Accepted: () => describe('MemberAccepted', `${member} has joined ${groupName}.`, route),
    Declined: () => describe('MemberDeclined', `${member} has declined their invitation to ${groupName}.`, route),
    Invited: () => describe('MemberInvited', `${member} has been invited to ${groupName}.`, route),
    Left: () => describe('MemberLeft', `${member} has left ${groupName}.`, route),
    Removed: () => describe('MemberRemoved', `${member} has been removed from ${groupName}.`, route),
    Role: roleId => {
      const role = group.members.getRole(roleId)?.name ?? 'an unknown role'
      return describe('MemberRole', `${member} had their role changed to ${role}.`, route)
    },
  })
}

export async function describeRoleChange(
  change: P.Group.RoleChange,
  group: Group,
  roleId: AnyId,
): Promise<EventDescription> {
  const role = group.members.getRole(roleId)
  const groupName = await resolveGroupName(group.id)
  const subject = `${role ? `The "${role.name}" role` : 'An unknown role'} in ${groupName}`
  const route = role
    ? groupRoute('group:role', group.id, { role: String(role.id) })
    : groupRoute('group:roles', group.id)
  return change.Match({
    Create: () => describe('RoleCreate', `${subject} was created.`, route),
    Description: () => describe('RoleDescription', `${subject} had its description changed.`, route),
    Name: ({ value }) => describe('RoleName', `A role in ${groupName} was renamed to "${value}".`, route),
    Permissions: () => describe('RolePermissions', `${subject} had its permissions changed.`, route),
    State: state => describeStateChange('RoleState', subject, state, route),
  })
}
