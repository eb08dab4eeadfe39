import * as P from '#protocol'

const { AccountNotificationPreferences, GroupNotificationPreferences, NotificationLevel, NotificationPreferences } =
  P.Account
const { FriendAccepted, GroupsRemove } = P.ChangeKind.AccountChangeKind
const { ChatMessageCreate, PostCreate } = P.ChangeKind.GroupChangeKind

const at = (level: P.Account.NotificationLevel) => new NotificationPreferences({ level })

/** Returns the default notification preferences of a new account. */
export const defaultAccountPreferences = () =>
  new AccountNotificationPreferences([
    [FriendAccepted(), at(NotificationLevel.App())],
    [GroupsRemove(), at(NotificationLevel.App())],
  ])

/** Returns the default notification preferences of a new group member. */
export const defaultMemberPreferences = () =>
  new GroupNotificationPreferences([
    [ChatMessageCreate(), at(NotificationLevel.Device())],
    [PostCreate(), at(NotificationLevel.Device())],
  ])
