import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAuthStore } from '#client/session/auth.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { useSoundStore } from '#client/stores/sound.ts'
import { requesterOf } from '#client/testing.ts'
import { ACCOUNT_PREFERENCES, GROUP_PREFERENCES } from './preferenceTables.ts'

const { AccountChange, FriendChange, FriendEvent, FriendId, GroupsChange, GroupsEvent } = P.Account
const { GroupChange, MemberChange, MemberEvent, RoleChange, RoleEvent } = P.Group
const { ChatChange, ChatEvent, MessageChange, MessageEvent, MessagesChange } = P.Chat
const [me, somebody, groupId] = [new P.Id.AccountId(1), new P.Id.AccountId(2), new P.Id.GroupId(7)]
const name = new P.Common.Name('New')

const message = MessagesChange.Message(
  new MessageEvent(new P.Id.MessageId(4), MessageChange.Create(new P.Chat.Message())),
)
const inChat = (change: P.Chat.ChatChange) => GroupChange.Chat(new ChatEvent(new P.Id.ChatId(9), change))

/** Functions that create a change of each offered kind, found by the beginning of the kind's name. */
const CHANGES: [RegExp, (...parts: any[]) => P.Account.AccountChange | P.Group.GroupChange][] = [
  [
    /^Friend(\w+)/,
    (step: 'Accepted') =>
      AccountChange.Friend(
        new FriendEvent(FriendId.AccountId(somebody), FriendChange[step](P.Account.FriendAcceptance.Account())),
      ),
  ],
  [
    /^Groups(\w+)/,
    (step: 'Insert') =>
      AccountChange.Groups(new GroupsEvent(groupId, GroupsChange[step](new P.Account.GroupPreferences()))),
  ],
  [/^Play(\w+)/, (step: 'Insert') => AccountChange.PlayIds(P.Common.EntryChange[step](new P.Data.ValueId(5)))],
  [/^ChatMessage(?!Count)/, () => inChat(ChatChange.Messages(message))],
  [/^Chat/, () => inChat(ChatChange.MessageCount(new P.Chat.MessageCount(1)))],
  [/^Member/, () => GroupChange.Member(new MemberEvent(somebody, MemberChange.Accepted()))],
  [/^Role/, () => GroupChange.Role(new RoleEvent(new P.Id.RoleId(2), RoleChange.Name(name)))],
  [/^Profile/, () => GroupChange.Profile(P.Group.ProfileChange.Name(name))],
  [/^Post/, () => new GroupChange(GroupChange.TorvelKind.Post, {} as never)],
]
function changeOf(kind: string, owner: 'Account' | 'Group') {
  const [, ids, step] = /^Creatables(\w+Ids)(\w+)/.exec(kind) ?? []
  if (ids) {
    const entry = P.Common.EntryChange[step as 'Insert'](new P.Data.ValueId(5))
    return (owner === 'Account' ? AccountChange : GroupChange).Creatables(
      P.Creatable.CreatablesChange[ids as 'AssetIds'](entry),
    )
  }
  const [begin, make] = CHANGES.find(([begin]) => begin.test(kind))!
  return make(...begin.exec(kind)!.slice(1))
}

const kindsOf = (table: [unknown, object][], owner: 'Account' | 'Group') =>
  table.flatMap(([, labels]) => Object.keys(labels).map(kind => [kind, owner] as const))

test.each([...kindsOf(ACCOUNT_PREFERENCES, 'Account'), ...kindsOf(GROUP_PREFERENCES, 'Group')])(
  'plays a sound and shows a badge in the dock for %s (%s)',
  (name, owner) => {
    setActivePinia(createPinia())
    useAuthStore().requester = requesterOf(1)
    useAccountStore().setAccount(new P.Account.Account({ id: me, profile: new P.Account.Profile() }), null)
    const play = vi.fn()
    useSoundStore().playNotificationSound = play

    const change = changeOf(name, owner)
    const kind =
      change instanceof AccountChange
        ? P.Notification.NotificationKind.AccountEvent(new P.Account.AccountEvent({ accountId: me, change }))
        : P.Notification.NotificationKind.GroupEvent(new P.Group.GroupEvent({ groupId, change }))
    const record = new P.Notification.Notification({
      id: new P.Id.NotificationId(1),
      kind,
      level: P.Account.NotificationLevel.App(),
    })
    const notifications = useNotificationStore()
    notifications.setNotification(me, record, true)
    expect(play).toHaveBeenCalledOnce()
    const about =
      owner === 'Account'
        ? notifications.getAccountNotificationAggregator(me)
        : notifications.getGroupNotificationAggregator(me, groupId)
    expect(about.hasAnyNotifications).toBe(true)
  },
)
