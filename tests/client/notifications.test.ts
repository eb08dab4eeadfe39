import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import * as P from '#protocol'
import { DockItemType } from '#client/navigation/dockItem.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { RECEIPT_DELAY } from '#client/stores/notification/receipts.ts'
import { useSoundStore } from '#client/stores/sound.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf, setRoute } from './client.ts'
import { sendMessageAs } from './messages.ts'

let server: TestServer
let otherDevice: Person
const play = vi.fn()
beforeAll(async () => {
  server = await startTestServer()
  otherDevice = (await openClientOf(server, 'Ida')).otherDevice
  useSoundStore().playNotificationSound = play
})
beforeEach(() => play.mockClear())
afterAll(async () => {
  closeClient()
  await server.close()
})

const badge = () => useNotificationStore().getAccountNotificationAggregator(useAccountStore().activeAccountId!)

async function requestFriendship(name: string) {
  const person = await server.newPerson(name)
  const friendId = P.Account.FriendId.AccountId(otherDevice.accountId)
  const change = P.Account.FriendChange.Invited(P.Account.InviteRole.Sender())
  await person.changeFriend(friendId, change)
}
/** Waits until the server reports notifications as read to the other device, and returns their IDs. */
const nextReadIds = () =>
  otherDevice.client.event(event => {
    const { change } = event.value as P.Account.AccountEvent
    if (event.is === 'Account' && change?.IsOfKind('UnreadNotificationIds'))
      return Array.from(change.value.value, ({ value }) => value)
  })

test('a notification shows a badge and plays a sound, and reading it syncs to all devices', async () => {
  const notifications = useNotificationStore()
  setRoute('account:find')
  await requestFriendship('Jon')
  await vi.waitFor(() => expect(badge().hasAnyNotifications).toBe(true))
  expect(play).toHaveBeenCalledOnce()
  const [item] = notifications.myNotifications
  await notifications.sendReadReceipts([item!.id])
  expect([badge().hasAnyNotifications, item!.read]).toEqual([false, expect.any(Date)])
  expect(await nextReadIds()).toEqual([item!.id])
})

test('a notification about the open page is marked as read on arrival, without a sound', async () => {
  setRoute('account:friends:inboundRequests')
  await requestFriendship('Kim')
  const [id] = await nextReadIds()
  await vi.waitFor(() => expect(useNotificationStore().getNotification(id!)?.read).toBeInstanceOf(Date))
  expect(badge().hasAnyNotifications).toBe(false)
  expect(play).not.toHaveBeenCalled()
})

test('notifications on a hidden page or from the start stay unread until the user is active', async () => {
  const notifications = useNotificationStore()
  setRoute('account:friends:inboundRequests')
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  const window = new EventTarget()
  vi.stubGlobal('document', page)
  vi.stubGlobal('addEventListener', window.addEventListener.bind(window))
  onTestFinished(() => void vi.unstubAllGlobals())
  for (const name of ['Max', 'Mia']) await requestFriendship(name)
  await vi.waitFor(() => expect(play).toHaveBeenCalledTimes(2))

  const unread = notifications.myNotifications.filter(({ read }) => !read)
  page.visibilityState = 'visible'
  const records = unread.map(
    ({ id, kind }) => new P.Notification.Notification({ id: new P.Id.NotificationId(id), kind }),
  )
  notifications.replaceUnread(useAccountStore().activeAccountId!, records)
  await new Promise(resolve => setTimeout(resolve, 2 * RECEIPT_DELAY))
  expect(notifications.myNotifications.filter(({ read }) => !read)).toHaveLength(2)

  window.dispatchEvent(new Event('pointermove'))
  expect(await nextReadIds()).toEqual(unread.map(({ id }) => id))
  await vi.waitFor(() => expect(badge().hasAnyNotifications).toBe(false))
  expect(play).toHaveBeenCalledTimes(2)
})

test('opening a page marks its earlier notifications as read', async () => {
  setRoute('account:find')
  await requestFriendship('Lou')
  await vi.waitFor(() => expect(badge().hasAnyNotifications).toBe(true))
  setRoute('account:friends:inboundRequests')
  await vi.waitFor(() => expect(badge().hasAnyNotifications).toBe(false))
  expect(await nextReadIds()).toHaveLength(1)
})

test('parallel requests load each notification once, and read ones stay read', async () => {
  const notifications = useNotificationStore()
  const me = useAccountStore().activeAccountId!
  const ids = notifications.myNotifications.map(({ id }) => id)
  notifications.notifications.clear()
  await Promise.all([notifications.requestAllNotifications(me), notifications.requestAllNotifications(me)])
  expect(notifications.myNotifications.map(({ id }) => id)).toEqual(ids)
  expect([badge().hasAnyNotifications, notifications.loadingNotifications]).toEqual([false, false])
  expect(await notifications.requestNotification(me, ids[0]!)).toMatchObject({ id: ids[0] })
  await expect(notifications.requestNotification(me, 4_000_000)).rejects.toMatchObject({ is: 'Call' })
})

test('a pinned group is a favorite in the dock, and stays docked after unpinning', async () => {
  const groups = useGroupStore()
  const dock = useDockStore()
  const id = await groups.createGroup('Chess', P.Common.Visibility.Private(), '')
  const docked = () => dock.myDockedItems.map(item => [item.id, item.favorite])
  const me = [useAccountStore().activeAccountId, undefined]
  await groups.favoriteGroup(id)
  await vi.waitFor(() => expect(docked()).toEqual([me, [id, true]]))
  expect(dock.removeDockedItem(DockItemType.Group, id)).toBe(false)
  await groups.unfavoriteGroup(id)
  await vi.waitFor(() => expect(docked()).toEqual([me, [id, false]]))
  expect(dock.removeDockedItem(DockItemType.Group, id)).toBe(true)
  expect(docked()).toEqual([me])
})

test('many notifications of one group do not displace those about the account itself', async () => {
  const notifications = useNotificationStore()
  const me = useAccountStore().activeAccountId!
  const own = notifications.myNotifications.map(({ id }) => id)
  const lea = await server.newPerson('Lea')
  const roles = new P.Group.Roles([
    [new P.Id.RoleId(0), new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })],
  ])
  const profile = new P.Group.Profile({ name: new P.Common.Name('Busy') })
  const change = P.Group.GroupChange.Create(new P.Group.Group({ profile, roles }))
  const { groupId } = await lea.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change }))
  const member = new P.Group.Member({ roleId: new P.Id.RoleId(0) })
  await lea.changeMember(groupId, otherDevice, P.Group.MemberChange.Invited(member))
  await otherDevice.changeMember(groupId, otherDevice, P.Group.MemberChange.Accepted())
  await Promise.all(Array.from({ length: 110 }, (_, i) => sendMessageAs(lea, groupId!.value, `Message ${i}`)))

  notifications.$reset()
  await notifications.requestAllNotifications(me)
  expect(notifications.myNotifications.map(({ id }) => id)).toEqual(own)
  expect(notifications.getNotificationsForGroup(groupId!)).toHaveLength(111)
})
