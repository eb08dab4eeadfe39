import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import * as P from '#protocol'
import type { VisitedRoute } from '../../navigation/routes.ts'
import { useGroupStore } from '../group.ts'
import { useRouteStore } from '../route.ts'
import { getSubjectVisibility } from './subjectVisibility.ts'

const { AccountChange, FriendAcceptance, FriendChange, FriendEvent, FriendId, InviteRole } = P.Account
const { GroupChange, MemberChange, MemberEvent, RoleChange, RoleEvent } = P.Group
const { CreatableEvent } = P.Creatable
const { EntryChange } = P.Common

beforeEach(() => {
  setActivePinia(createPinia())
  const chat = new P.Chat.ChatMeta({ chatId: new P.Id.ChatId(9) })
  useGroupStore().setGroup(new P.Group.Group({ id: new P.Id.GroupId(3), profile: new P.Group.Profile(), chat }))
})

const friend = (change: P.Account.FriendChange) =>
  AccountChange.Friend(new FriendEvent(FriendId.AccountId(new P.Id.AccountId(8)), change))
const play = new P.Data.ValueId(7)
const list = new P.Creation.CreationListEvent({ creationListId: new P.Id.CreationListId(5) })
const inChat = (change: P.Chat.ChatChange) => GroupChange.Chat(new P.Chat.ChatEvent(new P.Id.ChatId(9), change))
const message = new P.Chat.MessageEvent(new P.Id.MessageId(4), P.Chat.MessageChange.Create(new P.Chat.Message()))
const member = GroupChange.Member(new MemberEvent(new P.Id.AccountId(8), MemberChange.Accepted()))
const role = GroupChange.Role(new RoleEvent(new P.Id.RoleId(2), RoleChange.Name(new P.Common.Name('Scout'))))
const name = new P.Common.Name('Owls')

type Place = [page: string, params: Record<string, string>, visibility?: 'listed']

it.each<[string, P.Account.AccountChange | P.Group.GroupChange, Place]>([
  ['a friend request', friend(FriendChange.Invited(InviteRole.Receiver())), ['account:friends:inboundRequests', {}]],
  [
    'a friend request of the user',
    friend(FriendChange.Invited(InviteRole.Sender())),
    ['account:notifications', {}, 'listed'],
  ],
  ['a new friend', friend(FriendChange.Accepted(FriendAcceptance.Account())), ['account:friends', {}]],
  ['a friend lost', friend(FriendChange.Unfriended()), ['account:notifications', {}, 'listed']],
  ['a play', AccountChange.PlayIds(EntryChange.Insert(play)), ['play:home', { play: '7' }]],
  [
    'a library',
    AccountChange.Creatables(P.Creatable.CreatablesChange.LibraryIds(EntryChange.Insert(play))),
    ['account:library', {}],
  ],
  ['a list', AccountChange.Creatable(CreatableEvent.CreationList(list)), ['list', { experienceList: '5' }]],
  ['a list of a group', GroupChange.Creatable(CreatableEvent.CreationList(list)), ['list', { experienceList: '5' }]],
  [
    'a kit',
    GroupChange.Creatable(CreatableEvent.Kit(new P.Variant.KitEvent())),
    ['group:notifications', { group: '3' }, 'listed'],
  ],
  [
    'a message',
    inChat(P.Chat.ChatChange.Messages(P.Chat.MessagesChange.Message(message))),
    ['group:chat', { group: '3' }, 'listed'],
  ],
  [
    'a count of messages',
    inChat(P.Chat.ChatChange.MessageCount(new P.Chat.MessageCount(1))),
    ['group:chat', { group: '3' }],
  ],
  ['a member', member, ['group:members', { group: '3' }]],
  ['a role', role, ['group:role', { group: '3', role: '2' }]],
  ['a role in the list of roles', role, ['group:roles', { group: '3' }]],
  [
    "a group's name",
    GroupChange.Profile(P.Group.ProfileChange.Name(name)),
    ['group:notifications', { group: '3' }, 'listed'],
  ],
])('recognizes the page that shows %s', (_, change, [page, params, expected = 'visible']) => {
  const kind =
    change instanceof AccountChange
      ? P.Notification.NotificationKind.AccountEvent(new P.Account.AccountEvent({ change }))
      : P.Notification.NotificationKind.GroupEvent(new P.Group.GroupEvent({ groupId: new P.Id.GroupId(3), change }))
  const visibilityAt = (page: string, params: Record<string, string>) => {
    useRouteStore().setRoute({ name: page, params, query: {}, meta: {} } as unknown as VisitedRoute)
    return getSubjectVisibility(kind)
  }
  const others = Object.fromEntries(Object.keys(params).map(key => [key, '99']))
  expect([getSubjectVisibility(kind), visibilityAt(page, params), visibilityAt('other', others)]).toEqual([
    'hidden',
    expected,
    'hidden',
  ])
})
