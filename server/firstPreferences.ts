import * as P from '#protocol'

const { AccountNotificationPreferences, GroupNotificationPreferences, NotificationLevel, NotificationPreferences } =
  P.Account
const { FriendAccepted, GroupsRemove } = P.ChangeKind.AccountChangeKind
const { ChatMessageCreate, PostCreate } = P.ChangeKind.GroupChangeKind

const at = (level: P.Account.NotificationLevel) => new NotificationPreferences({ level })

/** What a new account hears of until it chooses otherwise: what others do that concerns it. */
export const preferencesOfAccount = () =>
  new AccountNotificationPreferences([
    [FriendAccepted(), at(NotificationLevel.App())],
    [GroupsRemove(), at(NotificationLevel.App())],
  ])

/** The same for a new member of a group. */
export const preferencesOfMember = () =>
  new GroupNotificationPreferences([
    [ChatMessageCreate(), at(NotificationLevel.Device())],
    [PostCreate(), at(NotificationLevel.Device())],
  ])
