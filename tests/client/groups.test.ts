import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useGroupRolePermissions } from '#client/stores/group/permissions.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'

const { MemberChange } = P.Group

let server: TestServer
let guest: Person
let groupId: number
beforeAll(async () => {
  server = await startTestServer()
  guest = await server.newPerson('Bruno')
  await openClientOf(server, 'Ada')
})
afterAll(async () => {
  closeClient()
  await server.close()
})

test('a new group is in the store before onCreate is called', async () => {
  const groups = useGroupStore()
  const seen: unknown[] = []
  groupId = await groups.createGroup('Pixels', P.Common.Visibility.Private(), 'All of them', {
    onCreate: id => void seen.push(groups.getGroup(id)?.id, groups.getGroupProfile(id)?.name),
  })
  expect(seen).toEqual([groupId, 'Pixels'])
  await vi.waitFor(() => expect([...groups.myGroups.keys()]).toEqual([groupId]))
  expect(useGroupRolePermissions(groups.getGroup(groupId)).canEditRoles.value).toBe(true)
})

test('marking a group as a favorite pins it, and unmarking unpins it', async () => {
  const groups = useGroupStore()
  const pinned = () => useAccountStore().activeAccount!.pinnedGroupIds
  await groups.favoriteGroup(groups.getGroup(groupId)!)
  expect(pinned()).toEqual([groupId])
  await groups.unfavoriteGroup(groupId)
  expect(pinned()).toEqual([])
})

test('a role can be created, and a change updates only the given fields', async () => {
  const groups = useGroupStore()
  const roleId = await groups.createRole(groupId, 'Guest', ' ')
  const role = () => groups.getGroup(groupId)!.members.getRole(roleId)!
  expect([role().name, role().description]).toEqual(['Guest', ''])
  await groups.changeRole(groupId, roleId, { description: 'Looks around', state: P.Common.State.Inactive() })
  expect([role().name, role().description, role().state.isActive]).toEqual(['Guest', 'Looks around', false])
})

test('an invited user becomes a member on accepting, and is removed on leaving', async () => {
  const groups = useGroupStore()
  const { members } = groups.getGroup(groupId)!
  const invited = new P.Group.Member({ roleId: new P.Id.RoleId(2) })
  await groups.updateMember(guest.accountId, groupId, MemberChange.Invited(invited))
  expect(members.isInvited(guest.accountId)).toBe(true)
  const answer = (change: P.Group.MemberChange) => guest.changeMember(new P.Id.GroupId(groupId), guest, change)
  await answer(MemberChange.Accepted())
  await vi.waitFor(() => expect(members.getMember(guest.accountId)?.isInvited).toBe(false))
  await answer(MemberChange.Left())
  await vi.waitFor(() => expect(members.hasMember(guest.accountId)).toBe(false))
})

test('an invitation to a group loads the group', async () => {
  const groups = useGroupStore()
  const me = useAccountStore().activeAccount!
  const role = new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new P.Common.Name('Voxels'), visibility: P.Common.Visibility.Public() }),
    roles: new P.Group.Roles([[new P.Id.RoleId(0), role]]),
  })
  const created = await guest.call(
    'GroupChangeGroup',
    new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) }),
  )
  const id = created.groupId!
  expect((await groups.requestGroupProfile(id))?.name).toBe('Voxels')
  expect(groups.getGroup(id)).toBeNull()
  const change = MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(0) }))
  await guest.changeMember(id, { accountId: me.torvelId }, change)
  await vi.waitFor(() => expect(groups.getGroup(id)?.members.isInvited(me.id)).toBe(true))
})

test('a group event without required fields is logged and ignored', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  useGroupStore().applyGroupChange(new P.Group.GroupEvent({ groupId: new P.Id.GroupId(groupId) }))
  expect(String(log.mock.calls[0]?.[0])).toContain('[Group/applyGroupChange]: Event lacks required fields.')
  log.mockRestore()
})
