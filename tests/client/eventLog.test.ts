import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { describeEvent } from '#client/describe/event.ts'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useEventStore } from '#client/stores/event.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'
import { sendMessageAs } from './messages.ts'

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(async () => {
  closeClient()
  await server.close()
})

/** Returns the descriptions of all events since the last call, except notifications, once there are `count` of them. */
async function describeNewEvents(count = 0) {
  const { getEvents, $reset } = useEventStore()
  const newEvents = () => getEvents().filter(({ event }) => event.is !== 'Notification')
  await vi.waitFor(() => expect(newEvents().length).toBeGreaterThanOrEqual(count))
  const described = newEvents().map(({ event }) => describeEvent(event))
  $reset()
  return (await Promise.all(described)).map(({ body }) => body)
}

test('a friend request, an invitation and a message update stores, badges and event log once each', async () => {
  await openClientOf(server, 'Ida')
  const me = useAccountStore().activeAccount!
  const jon = await server.newPerson('Jon')
  const notifications = useNotificationStore()
  await describeNewEvents()

  const friendId = P.Account.FriendId.AccountId(me.torvelId)
  const request = P.Account.FriendChange.Invited(P.Account.InviteRole.Sender())
  await jon.changeFriend(friendId, request)
  const badge = notifications.getAccountNotificationAggregator(me.id)
  await vi.waitFor(() => expect(badge.getNotifications()).toHaveLength(1))
  expect([...me.friendRequests]).toEqual([jon.accountId.value])
  expect(await describeNewEvents()).toEqual(['Jon invited you to be their friend.'])

  const group = buildDefaultGroup(jon.accountId, 'Chess', '', P.Common.Visibility.Private())
  const { groupId } = await jon.call(
    'GroupChangeGroup',
    new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) }),
  )
  const id = groupId!.value
  const invitation = P.Group.MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(0) }))
  await jon.changeMember(groupId, { accountId: me.torvelId }, invitation)
  const groupBadge = notifications.getGroupNotificationAggregator(me.id, id)
  await vi.waitFor(() => expect(groupBadge.getUnreadNotificationsForSection('Members')).toHaveLength(1))
  // The client requests the group only after it has received the invitation.
  const groups = useGroupStore()
  await vi.waitFor(() => expect(groups.getGroup(id)).not.toBeNull())
  expect(await describeNewEvents()).toEqual(['You have been invited to Chess.', 'Ida has been invited to Chess.'])

  await groups.updateMember(me.id, id, P.Group.MemberChange.Accepted())
  expect(await describeNewEvents(3)).toEqual([
    'Ida has joined Chess.',
    'Jon has come online.',
    'Your unread notifications have been updated.',
  ])
  await sendMessageAs(jon, id, 'Hello')
  await vi.waitFor(() => expect(groupBadge.getUnreadNotificationsForSection('Chat')).toHaveLength(1))
  expect(groups.getGroupChatMessages(id)).toHaveLength(1)
  expect(await describeNewEvents()).toEqual(["Chess's chat has a new message from Jon."])
  expect(useDockStore().myDockedItems.map(item => item.id)).toEqual([me.id, id])
})
