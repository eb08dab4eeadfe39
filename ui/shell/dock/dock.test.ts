import { getActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { fillTestStores, name } from '#client/describe/testing.ts'
import { GroupMembership } from '#client/model/account/membership.ts'
import { DockItemType, groupDockItem } from '#client/navigation/dockItem.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { useRouteStore } from '#client/stores/route.ts'
import { mount } from '#ui/testing.ts'
import Dock from './Dock.vue'

const routes = [
  ['account:find', '/find'],
  ['group:groups', '/groups'],
  ['group:chat', '/groups/:group/chat'],
].map(([name, path]) => ({ name: name!, path: path!, component: { render: () => null } }))
const clearNotificationsForGroup = vi.fn(async () => {})

/** Adds the favorites 5, 6 and 7 (ordered as 7, 6), the groups 8 and 9, and group 10, which the user has left. */
beforeEach(() => {
  const { account } = fillTestStores()
  clearNotificationsForGroup.mockClear()
  Object.assign(useNotificationStore(), { clearNotificationsForGroup })
  const list = new P.Account.GroupList({ groupIdList: new P.Id.GroupIdList([7, 6].map(id => new P.Id.GroupId(id))) })
  const change = P.Account.GroupListChange.GroupIdList(list.groupIdList!)
  account.groupListIdOrder = [1]
  account.getGroupList(1)!.applyChange(change)
  for (const id of [5, 6, 7, 8, 9, 10]) {
    const profile = new P.Group.Profile({ name: name(`Group ${id}`) })
    useGroupStore().setGroup(new P.Group.Group({ id: new P.Id.GroupId(id), profile }))
    useDockStore().addDockedItem(groupDockItem(id, id < 8))
    const preferences = new P.Account.GroupPreferences({ favorite: new P.TorvelRuntime.TorvelBool(id < 8) })
    if (id < 10) account.memberships.set(id, new GroupMembership(preferences))
  }
})

async function openDock(path: string, props = {}) {
  const page = await mount(Dock, props, { path, routes, pinia: getActivePinia()! })
  useRouteStore().setRoute(page.router.currentRoute.value)
  const names = () => [...page.root.querySelectorAll('.docked-item')].map(item => item.getAttribute('aria-label'))
  return { ...page, names }
}
const FAVORITES = ['Ada', 'Group 7', 'Group 6', 'Group 5']

test.each([
  ['a group', 'group:chat', 8, 'account:find'],
  ['a favorite', 'group:chat', 7, 'group:chat'],
])('clears the dock while the page of %s is open', async (_, __, shown, target) => {
  const { find, names, router } = await openDock(`/groups/${shown}/chat`)
  expect(names()).toEqual([...FAVORITES, 'Group 9', 'Group 8'])
  expect(find('.docked-item--active')?.getAttribute('aria-label')).toBe(`Group ${shown}`)
  find('.dock-clear-button')!.click()
  await expect.poll(names).toEqual(FAVORITES)
  await expect.poll(() => router.currentRoute.value.name).toBe(target)
  expect(clearNotificationsForGroup.mock.calls).toEqual([[9], [8]])
  expect(find('.dock-clear-button')).toBeNull()
})

test('opens the page that the parent selects after clearing the dock', async () => {
  const onClearGroups = () => void router.push('/groups')
  const { find, router } = await openDock('/groups/8/chat', { onClearGroups })
  find('.dock-clear-button')!.click()
  await expect.poll(() => router.currentRoute.value.path).toBe('/groups')
})

test('moves a former favorite to the other groups', async () => {
  const { names } = await openDock('/find')
  useDockStore().modifyDockedItem(DockItemType.Group, 7, { favorite: false })
  await expect.poll(names).toEqual(['Ada', 'Group 6', 'Group 5', 'Group 9', 'Group 8', 'Group 7'])
})
