import '#ui/styles/index.css'
import { getActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { fillTestStores, name } from '#client/describe/testing.ts'
import { GroupMembership } from '#client/model/account/membership.ts'
import { DockItemType, groupDockItem } from '#client/navigation/dockItem.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { mount } from '#ui/testing.ts'
import Dock from './Dock.vue'

test('makes hundreds of groups accessible, but renders and animates only those near the visible area', async () => {
  const { account } = fillTestStores()
  const dock = useDockStore()
  for (let id = 300; id > 0; id--) {
    const profile = new P.Group.Profile({ name: name(`Group ${id}`) })
    useGroupStore().setGroup(new P.Group.Group({ id: new P.Id.GroupId(id), profile }))
    account.memberships.set(id, new GroupMembership(new P.Account.GroupPreferences({})))
    dock.addDockedItem(groupDockItem(id))
  }
  const { el, root } = await mount(Dock, {}, { pinia: getActivePinia()! })
  el.style.height = '500px'
  const groupOf = (id: number) => root.querySelector<HTMLElement>(`[aria-label="Group ${id}"]`)
  const isDrawn = (id: number) => groupOf(id)!.childElementCount > 0
  await expect.poll(() => root.querySelectorAll('button.docked-item').length).toBe(301)
  await expect.poll(() => isDrawn(1)).toBe(true)
  expect(isDrawn(300)).toBe(false)

  // Ignores color transitions.
  const moving = () =>
    [...root.querySelectorAll('.docked-item')].filter(item => item.getAnimations().some(({ id }) => id === 'dock'))
  dock.removeDockedItem(DockItemType.Group, 2)
  await expect.poll(() => moving().length).toBeGreaterThan(2)
  expect(moving().length).toBeLessThan(30)
  await expect.poll(() => groupOf(2)).toBeNull()

  groupOf(300)!.focus()
  await expect.poll(() => isDrawn(300)).toBe(true)
})
