import { expect, it, vi } from 'vitest'
import { computed, reactive } from 'vue'
import * as P from '#protocol'
import { groupChatContext } from '../chat/context.ts'
import { Message } from '../chat/message.ts'
import { Asset } from '../creatables/asset.ts'
import { Role } from '../group/role.ts'
import { NotificationAggregator } from './aggregator.ts'
import { assertIsQualifiedNotification, NotificationItem } from './item.ts'

const { AccountChange, AccountEvent, GroupsChange, GroupsEvent } = P.Account
const { GroupChange, GroupEvent, MemberChange, MemberEvent, RoleChange, RoleEvent } = P.Group
const { EntryChange } = P.Common
const accountId = new P.Id.AccountId(1)
const groupId = new P.Id.GroupId(3)
const valueId = (id: number) => new P.Data.ValueId(id)

function notification(id: number, change: P.Account.AccountChange | P.Group.GroupChange, read?: P.Common.Receipt) {
  const kind =
    change instanceof AccountChange
      ? P.Notification.NotificationKind.AccountEvent(new AccountEvent({ accountId, change }))
      : P.Notification.NotificationKind.GroupEvent(new GroupEvent({ groupId, change }))
  const record = new P.Notification.Notification({ id: new P.Id.NotificationId(id), kind, read })
  assertIsQualifiedNotification(record)
  return new NotificationItem(record)
}

const element = new P.Display.Element()
const message = (id: number) => new P.Chat.Message({ id: new P.Id.MessageId(id), accountId, element })
const written = (id: number) => {
  const event = new P.Chat.MessageEvent(new P.Id.MessageId(id), P.Chat.MessageChange.Create(message(id)))
  const change = P.Chat.ChatChange.Messages(P.Chat.MessagesChange.Message(event))
  return GroupChange.Chat(new P.Chat.ChatEvent(new P.Id.ChatId(9), change))
}
const renamed = (role: number) =>
  GroupChange.Role(new RoleEvent(new P.Id.RoleId(role), RoleChange.Name(new P.Common.Name('Scout'))))
const joined = GroupChange.Member(new MemberEvent(new P.Id.AccountId(8), MemberChange.Accepted()))
const assetEvent = new P.Asset.AssetEvent({ assetId: new P.Id.AssetId(5) })
const kitEvent = new P.Variant.KitEvent()

it.each([
  ['an event of a creatable', AccountChange.Creatable(P.Creatable.CreatableEvent.Asset(assetEvent)), { Assets: [5] }],
  [
    'an event without an ID',
    GroupChange.Creatable(P.Creatable.CreatableEvent.Catalog(new P.Commerce.CatalogEvent())),
    {},
  ],
  ['an unsupported kind', GroupChange.Creatable(P.Creatable.CreatableEvent.Kit(kitEvent)), {}],
  [
    'a removed entity',
    GroupChange.Creatables(P.Creatable.CreatablesChange.AssetIds(EntryChange.Remove(valueId(5)))),
    { Assets: [5] },
  ],
  [
    'a joined group',
    AccountChange.Groups(new GroupsEvent(groupId, GroupsChange.Insert(new P.Account.GroupPreferences()))),
    { Groups: [3] },
  ],
  ['a group that the account has left', AccountChange.Groups(new GroupsEvent(groupId, GroupsChange.Remove())), {}],
  ['a play', AccountChange.PlayIds(EntryChange.Remove(valueId(7))), { Plays: [7] }],
  ['a member', joined, { Members: [8] }],
  ['a role', renamed(2), { Roles: [2] }],
  ['a message', written(12), { Chat: 1 }],
  ['a profile', GroupChange.Profile(P.Group.ProfileChange.Name(new P.Common.Name('Owls'))), { Profile: 1 }],
])('finds the section of the navigation for %s', (_name, change, expected) => {
  const { notificationsBySection } = new NotificationAggregator([notification(1, change)])
  const filed = Object.entries(notificationsBySection)
    .map(([name, held]) => [name, Array.isArray(held) ? held.length : Array.from(held, ([key]) => key)] as const)
    .filter(([, held]) => (Array.isArray(held) ? held.length : held))
  expect(Object.fromEntries(filed)).toEqual(expected)
})

it('stores each unread notification once and updates computed values', () => {
  const debug = vi.spyOn(console, 'debug').mockImplementation(() => {})
  const held = reactive(new Map([[1, new NotificationAggregator()]])) as Map<number, NotificationAggregator>
  const badges = computed(() => {
    const { notificationsBySection: sections, hasAnyNotifications } = held.get(1)!
    return [hasAnyNotifications, sections.Members.totalSize, sections.Chat.length]
  })
  expect(badges.value).toEqual([false, 0, 0])
  const aggregator = held.get(1)!
  aggregator.addNotification(notification(1, joined))
  aggregator.addNotification(notification(1, joined))
  aggregator.addNotification(notification(2, written(12)))
  aggregator.addNotification(notification(3, joined, new P.Common.Receipt(5n)))
  expect(debug).toHaveBeenCalledOnce()
  expect(badges.value).toEqual([true, 1, 1])
  aggregator.removeNotification(2)
  aggregator.removeNotification(99)
  expect(badges.value).toEqual([true, 1, 0])
  debug.mockRestore()
})

it('finds the notifications about an entity', () => {
  const aggregator = new NotificationAggregator([
    notification(1, renamed(2)),
    notification(2, renamed(1)),
    notification(3, written(12)),
    notification(4, renamed(2)),
    notification(5, GroupChange.Creatable(P.Creatable.CreatableEvent.Asset(assetEvent))),
  ])
  const ids = (items: NotificationItem[]) => items.map(({ id }) => id)
  const role = new Role(new P.Id.RoleId(2), new P.Group.Role())
  const asset = new Asset({ id: new P.Id.AssetId(5) } as ConstructorParameters<typeof Asset>[0])
  const messageOf = (group: number) => {
    const record = { ...message(12), created: new P.Torvel.SecondClock(1n) } as ConstructorParameters<typeof Message>[0]
    return new Message(record, P.Attachment.AttachmentTarget.GroupId(groupId), groupChatContext(group))
  }
  const found = (model: unknown) => ids(aggregator.getNotificationsForEntity(model))
  expect([role, asset, messageOf(3), messageOf(4), {}].map(found)).toEqual([[1, 4], [5], [3], [], []])
  expect(ids(aggregator.getUnreadNotificationsForSection('Roles'))).toEqual([1, 4, 2])
  for (const id of [1, 3]) aggregator.removeNotification(id)
  expect(found(role)).toEqual([4])
  expect(aggregator.notificationsByEntity.groupMessages.getSubMap(3)?.size).toBe(0)
})
