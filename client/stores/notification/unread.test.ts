import { expect, it } from 'vitest'
import * as P from '#protocol'
import { fillTestStores, Insert, name, Remove, valueId } from '../../describe/testing.ts'
import { DockItemType } from '../../navigation/dockItem.ts'
import { useDockStore } from '../dock.ts'
import { useNotificationStore } from '../notification.ts'

const { AccountChange, FriendAcceptance, FriendChange, FriendEvent, FriendId, InviteRole, NotificationLevel } =
  P.Account
const { NotificationKind } = P.Notification
const friend = (change: P.Account.FriendChange) =>
  AccountChange.Friend(new FriendEvent(FriendId.AccountId(new P.Id.AccountId(2)), change))
const product = P.Creatable.CreatableEvent.Product(new P.Product.ProductEvent())
const renamed = AccountChange.Profile(P.Account.ProfileChange.Name(name('Eve')))
const left = P.Group.MemberChange.Left()

it.each<[string, boolean, P.Account.AccountChange | P.Group.GroupChange | undefined, P.Account.NotificationLevel?]>([
  ['a new friend', true, friend(FriendChange.Accepted(FriendAcceptance.Account()))],
  ['a friend request', true, friend(FriendChange.Invited(InviteRole.Receiver()))],
  ["the user's own request", false, friend(FriendChange.Invited(InviteRole.Sender()))],
  ['a product', true, AccountChange.Creatable(product)],
  ['a play that began', true, AccountChange.PlayIds(Insert(valueId(5)))],
  ['a play that ended', false, AccountChange.PlayIds(Remove(valueId(5)))],
  ['a new name', false, renamed],
  ['a new name, with a preference to be notified', true, renamed, NotificationLevel.App()],
  ['no change', true, undefined],
  ['a member', true, P.Group.GroupChange.Member(new P.Group.MemberEvent(new P.Id.AccountId(2), left))],
  ["a group's library", false, P.Group.GroupChange.Library(new P.Id.LibraryId(1))],
])('%s is unread and docked: %s', (_, counts, change, level) => {
  const { account, group } = fillTestStores()
  const kind =
    change instanceof P.Group.GroupChange
      ? NotificationKind.GroupEvent(new P.Group.GroupEvent({ groupId: group.torvelId, change }))
      : NotificationKind.AccountEvent(new P.Account.AccountEvent({ accountId: account.torvelId, change }))
  const record = new P.Notification.Notification({ id: new P.Id.NotificationId(1), kind, level })
  expect(useNotificationStore().setNotification(account.id, record, false).read === null).toBe(counts)
  const isDocked =
    kind.is === 'GroupEvent'
      ? useDockStore().hasDockedItem(DockItemType.Group, group.id)
      : useDockStore().hasDockedItem(DockItemType.Profile, account.id)
  expect(isDocked).toBe(counts)
})
