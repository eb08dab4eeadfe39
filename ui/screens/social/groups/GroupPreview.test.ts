import { createPinia, setActivePinia } from 'pinia'
import { expect, onTestFinished, test, vi } from 'vitest'
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { requesterOf } from '#client/testing.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { provideScreenDialogs } from '#ui/kit/overlay/screenDialogs.ts'
import { mount } from '#ui/testing.ts'
import GroupPreview from './GroupPreview.vue'

const [ME, OTHER, GROUP] = [new P.Id.AccountId(1), new P.Id.AccountId(2), new P.Id.GroupId(7)]
const component = { render: () => null }
const dialog = async () => ({ default: component })
provideScreenDialogs({ profileCard: dialog, groupInvitation: dialog })
const routes = [
  { path: '/', component },
  ...['chat', 'notifications:preferences'].map(section => ({
    name: `group:${section}`,
    path: `/groups/:group/${section.replace(':', '/')}`,
    component,
  })),
]

async function show(
  props: Record<string, unknown> = {},
  { name = 'Garden', invited = false, levels = [] as string[] } = {},
) {
  const pinia = createPinia()
  setActivePinia(pinia)
  useAuthStore().requester = requesterOf(1)
  const { ChatMessageCreate, PostCreate } = P.ChangeKind.GroupChangeKind
  const notificationPreferences = new P.Account.GroupNotificationPreferences(
    levels.map((level, at) => [
      at ? PostCreate() : ChatMessageCreate(),
      new P.Account.NotificationPreferences({ level: P.Account.NotificationLevel[level as 'App']() }),
    ]),
  )
  const preferences = new P.Account.GroupPreferences({ notificationPreferences })
  useAccountStore().setAccount(
    new P.Account.Account({ id: ME, groups: new P.Account.Groups([[GROUP, preferences]]) }),
    null,
  )

  const record = buildDefaultGroup(OTHER, name, '', P.Common.Visibility.Public())
  const state = P.Group.MemberState[invited ? 'Invited' : 'Active']()
  record.members!.set(ME, new P.Group.Member({ state }))
  const group = useGroupStore().setGroup(Object.assign(record, { id: GROUP }))
  const onClick = vi.fn()
  const given = { group, groupProfile: useGroupStore().getGroupProfile(GROUP), onClick, ...props }
  const mounted = await mount(GroupPreview, given, { pinia, routes })
  return { ...mounted, onClick, main: mounted.find('.profile-preview__main')!, layout: useAppLayoutStore() }
}

test.each([
  ['a member', {}, {}, '/groups/7/chat', 0],
  ['an invited user', {}, { invited: true }, null, 1],
  ['an invited user, while the group is not loaded', { group: null }, { invited: true }, '/groups/7/chat', 0],
  ['a user who arranges the groups', { draggable: true }, {}, null, 0],
  ['a simple tile', { simple: true }, {}, null, 0],
])('opens the chat, the invitation or nothing for %s', async (_, props, options, href, prompts) => {
  const { main, onClick, layout } = await show(props, options)
  expect(main.getAttribute('href')).toBe(href)
  main.click()
  expect(onClick).toHaveBeenCalledOnce()
  await expect.poll(() => layout.overlays).toHaveLength(prompts)
})

test.each([
  [[], 'fa-bell-slash'],
  [['None', 'None'], 'fa-bell-slash'],
  [['None', 'App'], 'fa-bell'],
  [['Device'], 'fa-bell'],
])('with the notification levels %j, the tile shows %s', async (levels, icon) => {
  const { find, router } = await show({}, { levels })
  const bell = find('[aria-label="View Notification Preferences"]')!
  expect([...bell.querySelector('i')!.classList]).toContain(icon)
  bell.click()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/groups/7/notifications/preferences'))
})

test('keeps the stored favorite state and shows an alert when the server refuses a change', async () => {
  const { find } = await show()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const favorite = vi.spyOn(useGroupStore(), 'favoriteGroup').mockRejectedValue(new Error('refused'))
  const alert = vi.spyOn(useAlertStore(), 'addErrorAlert')
  find('[aria-label="Add to Favorites"]')!.click()
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce())
  expect(favorite).toHaveBeenCalledWith(7)
  expect(find('[aria-label="Add to Favorites"]')).not.toBeNull()
})

test('hides the tooltip of the star when the group becomes a favorite elsewhere', async () => {
  const { find } = await show()
  const tooltip = () => find('[role=tooltip]')?.textContent
  find('[aria-label="Add to Favorites"]')!.dispatchEvent(new MouseEvent('mouseenter'))
  await expect.poll(tooltip).toBe('Add to Favorites')
  const change = P.Account.GroupsChange.Favorite(new P.TorvelRuntime.TorvelBool(true))
  useAccountStore().activeAccount!.applyChange(P.Account.AccountChange.Groups(new P.Account.GroupsEvent(GROUP, change)))
  await expect.poll(tooltip).toBeUndefined()
  expect(find('[aria-label="Remove from Favorites"]')).not.toBeNull()
})

test('marks a group without a name as unnamed, and opens its context menu at the pointer', async () => {
  const { main, layout } = await show({}, { name: ' ' })
  expect(main.textContent).toContain('(Unnamed)')
  const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true, clientX: 30, clientY: 40 })
  main.dispatchEvent(event)
  expect(event.defaultPrevented).toBe(true)
  expect(layout.contextMenu).toMatchObject({ xPos: 30, yPos: 40, props: { groupId: 7 } })
})

test.each([
  ['touch', null],
  ['mouse', 30],
])('opens the context menu of a draggable tile by mouse, but not by touch: %s', async (pointerType, xPos) => {
  const { main, layout } = await show({ draggable: true })
  const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true, clientX: 30, clientY: 40 })
  main.dispatchEvent(Object.assign(event, { pointerType }))
  expect([event.defaultPrevented, layout.contextMenu.xPos]).toEqual([true, xPos])
})

test.each([
  [false, 30],
  [true, null],
])('opens the context menu on a long mouse press, unless the tile is draggable: %s', async (draggable, xPos) => {
  const { main, layout } = await show({ draggable })
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  main.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerType: 'mouse', clientX: 30, clientY: 40 }))
  vi.advanceTimersByTime(600)
  expect(layout.contextMenu.xPos).toBe(xPos)
})
