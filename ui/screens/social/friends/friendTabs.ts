import type { Account } from '#client/model/account/account.ts'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'
import { ICON_FRIENDS, ICON_PLUS } from '#ui/kit/icons/names.ts'
import { type PageTabs, pageTab, tab } from '../../shared/sectionTabs.ts'

type Friendships = Pick<Account, 'friends' | 'friendRequests' | 'outgoingInvites'>

/** The tabs of the friends: requests have one only while there are any. */
export function friendTabs(account: Friendships | null, createRequest: () => void): PageTabs[] {
  const name = (key: TextKeyIn<'routes.locations'>) => t(`routes.locations.${key}`)
  const received = account?.friendRequests.size ?? 0
  const sent = account ? account.outgoingInvites.emailInvites.size + account.outgoingInvites.profiles.size : 0
  const requests = (key: 'inbound' | 'outbound', badge: number) =>
    tab(name(`${key}FriendRequests`), `account:friends:${key}Requests`, {
      type: 'conditional',
      badge,
      condition: () => badge > 0,
    })
  return [
    {
      on: ['account:friends:create'],
      tabs: [pageTab(ICON_FRIENDS, name('createFriendRequest'), 'account:friends:create')],
    },
    {
      tabs: [
        pageTab(ICON_FRIENDS, name('friends'), 'account:friends', { badge: account?.friends.size ?? 0 }),
        requests('inbound', received),
        requests('outbound', sent),
      ],
      controls: [{ type: 'button', title: name('createFriendRequest'), icon: ICON_PLUS, onClick: createRequest }],
    },
  ]
}
