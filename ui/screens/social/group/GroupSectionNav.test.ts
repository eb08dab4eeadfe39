import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { requesterOf } from '#client/testing.ts'
import { mount } from '#ui/testing.ts'
import GroupSectionNav from './GroupSectionNav.vue'

const me = new P.Id.AccountId(1)
const [GARDEN, WORKSHOP] = [7, 8]
const routes = ['chat', 'drive', 'library', 'marketplace:home', 'members', 'notifications', 'search'].map(name => ({
  name: `group:${name}`,
  path: `/groups/:group/${name.replace(':', '/')}`,
  component: { render: () => null },
}))

/**
 * Mounts the navigation. In the workshop, notifications are on and one about a new member is unread; in the garden,
 * they are off.
 */
async function open(props: { groupId?: number }, path: string) {
  const pinia = createPinia()
  setActivePinia(pinia)
  const level = P.Account.NotificationLevel.Device()
  const notificationPreferences = new P.Account.GroupNotificationPreferences([
    [P.ChangeKind.GroupChangeKind.PostCreate(), new P.Account.NotificationPreferences({ level })],
  ])
  const groups = new P.Account.Groups([
    [new P.Id.GroupId(GARDEN), new P.Account.GroupPreferences()],
    [new P.Id.GroupId(WORKSHOP), new P.Account.GroupPreferences({ notificationPreferences })],
  ])
  useAuthStore().requester = requesterOf(1)
  useAccountStore().setAccount(new P.Account.Account({ id: me, groups, profile: new P.Account.Profile() }), null)
  for (const id of [GARDEN, WORKSHOP]) {
    const group = buildDefaultGroup(me, 'Group', '', P.Common.Visibility.Public())
    useGroupStore().setGroup(Object.assign(group, { id: new P.Id.GroupId(id) }))
  }
  const joined = P.Group.GroupChange.Member(
    new P.Group.MemberEvent(new P.Id.AccountId(2), P.Group.MemberChange.Accepted()),
  )
  const event = new P.Group.GroupEvent({ groupId: new P.Id.GroupId(WORKSHOP), change: joined })
  const kind = P.Notification.NotificationKind.GroupEvent(event)
  useNotificationStore().setNotification(
    me,
    new P.Notification.Notification({ id: new P.Id.NotificationId(1), kind }),
    false,
  )

  const { root } = await mount(GroupSectionNav, props, { path, pinia, routes })
  return {
    links: Array.from(root.querySelectorAll('a'), ({ pathname }) => pathname),
    unread: Array.from(root.querySelectorAll('.notification-badge'), badge => badge.closest('a')?.pathname),
    isSilent: root.querySelector('.fa-bell-slash') !== null,
  }
}

test.each([
  ['is in the route', {}, `/groups/${WORKSHOP}/search`],
  ['is passed as a prop, on any page', { groupId: WORKSHOP }, `/groups/${GARDEN}/search`],
])('shows the links and notifications of the group that %s', async (_, props, path) => {
  const { links, unread, isSilent } = await open(props, path)
  expect(links).toHaveLength(6)
  expect(links.every(link => link.startsWith(`/groups/${WORKSHOP}/`))).toBe(true)
  expect([unread, isSilent]).toEqual([[`/groups/${WORKSHOP}/members`], false])
})

test('marks a group without preferences as silent, and shows no sections without a group', async () => {
  expect(await open({}, `/groups/${GARDEN}/search`)).toMatchObject({ unread: [], isSilent: true })
  expect((await open({}, '/groups/abc/search')).links).toEqual([])
})
