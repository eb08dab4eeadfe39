import { getActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { fillTestStores, name } from '#client/describe/testing.ts'
import { GroupMembership } from '#client/model/account/membership.ts'
import { groupDockItem } from '#client/navigation/dockItem.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { mount } from '#ui/testing.ts'
import GroupWrapper from './GroupWrapper.vue'

const routes = [
  ['account:find', '/find'],
  ['group:chat', '/groups/:group/chat'],
].map(([route, path]) => ({ name: route!, path: path!, component: { render: () => null } }))

test('leaves the page of a group that the user has left, but not that of an unknown group', async () => {
  const { account } = fillTestStores()
  const members = new P.Group.Members([[account.torvelId, new P.Group.Member({ state: P.Group.MemberState.Active() })]])
  for (const id of [8, 9]) {
    const profile = new P.Group.Profile({ name: name(`Group ${id}`) })
    useGroupStore().setGroup(new P.Group.Group({ id: new P.Id.GroupId(id), profile, members }))
    account.memberships.set(id, new GroupMembership(new P.Account.GroupPreferences({})))
    useDockStore().addDockedItem(groupDockItem(id))
  }
  const { router, root } = await mount(GroupWrapper, {}, { path: '/groups/8/chat', routes, pinia: getActivePinia()! })
  const docked = () => useDockStore().myDockedItems.map(({ id }) => id)
  const settle = () => new Promise(resolve => setTimeout(resolve, 20))
  const before = docked()

  await router.push('/groups/10/chat')
  await settle()
  expect(root.textContent).toContain('Group Not Found')
  expect([router.currentRoute.value.path, docked()]).toEqual(['/groups/10/chat', before])

  await router.push('/groups/8/chat')
  account.memberships.delete(8)
  await settle()
  expect([router.currentRoute.value.path, docked()]).toEqual(['/find', before.filter(id => id !== 8)])
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Group 8'])
})
