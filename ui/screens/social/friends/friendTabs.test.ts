import { expect, test } from 'vitest'
import { tabsFor } from '../../shared/sectionTabs.ts'
import { friendTabs } from './friendTabs.ts'

const account = (requests: number[], emails: string[], profiles: number[]) => ({
  friends: new Map([[2, new Date()]]),
  friendRequests: new Set(requests),
  outgoingInvites: { emailInvites: new Set(emails), profiles: new Set(profiles) },
})
test.each([
  ['account:friends', account([], [], []), 'Friends 1 +'],
  [
    'account:friends:inboundRequests',
    account([3, 4], ['a@b.example'], [5]),
    'Friends 1, Invites Received 2, Invites Sent 2 +',
  ],
  ['account:friends:create', account([3], [], []), 'Send Friend Request '],
])('%s: %o', (route, friendships, expected) => {
  const { tabs, controls } = tabsFor(
    friendTabs(friendships, () => {}),
    route,
  )
  const shown = tabs.filter(({ condition }) => condition?.() !== false)
  expect(shown.map(({ name, badge = '' }) => `${name} ${badge}`).join(', ') + (controls?.length ? ' +' : '')).toBe(
    expected,
  )
})
