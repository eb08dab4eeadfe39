import { expect, test } from 'vitest'
import { createMemoryHistory } from 'vue-router'
import type { VisitedRoute } from '#client/navigation/routes.ts'
import { type TabDetails, tabsOf } from '#ui/kit/tabs/usePageTabs.ts'
import { friendTabs } from '#ui/screens/social/friends/friendTabs.ts'
import { createAppRouter } from './router.ts'

const router = createAppRouter(createMemoryHistory())
const shownAt = (path: string, details?: TabDetails) =>
  tabsOf(router.resolve(path) as VisitedRoute, details).filter(({ condition }) => condition?.() !== false)

test.each([
  ['/find', ['search Find /find']],
  ['/settings/devices', ['gear Settings /settings', 'Devices /settings/devices']],
  ['/marketplace/experiences', ['store Market /marketplace', 'Experiences /marketplace/experiences']],
  ['/groups/7/members/roles', ['user-group Members /groups/7/members', 'Roles /groups/7/members/roles']],
  ['/groups/7/members/roles/3', ['crown Role /groups/7/members/roles/3']],
])('%s shows the tabs of its section', (path, expected) => {
  const tabs = shownAt(path).map(({ icon, name, route }) => [icon, name, router.resolve(route).path])
  expect(tabs.map(facts => facts.filter(Boolean).join(' '))).toEqual(expected)
})

const account = (requests: number[], emails: string[], profiles: number[]) => ({
  friends: new Map([[2, new Date()]]),
  friendRequests: new Set(requests),
  outgoingInvites: { emailInvites: new Set(emails), profiles: new Set(profiles) },
})
test.each([
  ['/friends', account([], [], []), 'Friends 1'],
  ['/friends/inbound', account([3, 4], ['a@b.example'], [5]), 'Friends 1, Invites Received 2, Invites Sent 2'],
  ['/friends/request', account([3], [], []), 'Send Friend Request '],
])('%s shows the tabs for %o', (path, friendships, expected) => {
  const tabs = shownAt(path, friendTabs(friendships))
  expect(tabs.map(({ name, badge = '' }) => `${name} ${badge}`).join(', ')).toBe(expected)
})
