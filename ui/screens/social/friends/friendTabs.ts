import type { Account } from '#client/model/account/account.ts'
import type { TabDetails } from '#ui/kit/tabs/usePageTabs.ts'

type Friendships = Pick<Account, 'friends' | 'friendRequests' | 'outgoingInvites'>

const requests = (badge: number) => ({ type: 'conditional', badge, condition: () => badge > 0 }) as const

/** Returns the badges of the friends tabs. The tabs for requests are only shown while there are any. */
export function friendTabs(account: Friendships | null): TabDetails {
  const sent = account ? account.outgoingInvites.emailInvites.size + account.outgoingInvites.profiles.size : 0
  return {
    'account:friends': { badge: account?.friends.size ?? 0 },
    'account:friends:inboundRequests': requests(account?.friendRequests.size ?? 0),
    'account:friends:outboundRequests': requests(sent),
  }
}
