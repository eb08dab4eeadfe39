import { expect, test } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { VisitedRoute } from '#client/navigation/routes.ts'
import { accountRoutes } from './account.ts'
import { groupRoutes } from './group.ts'
import { guestRoutes } from './guest.ts'
import { miscRoutes } from './misc.ts'

const router = createRouter({
  history: createMemoryHistory(),
  routes: [...accountRoutes, ...groupRoutes, ...guestRoutes, ...miscRoutes],
})
const name = (path: string) => router.resolve(path).name

test.each([
  ['/find', 'account:find'],
  ['/settings', 'account:settings'],
  ['/settings/devices', 'account:settings:devices'],
  ['/friends/inbound', 'account:friends:inboundRequests'],
  ['/me/settings', 'account:me:settings'],
  ['/groups', 'group:groups'],
  ['/groups/7/chat', 'group:chat'],
  ['/groups/7/members', 'group:members'],
  ['/groups/7/members/roles', 'group:roles'],
  ['/groups/7/members/roles/3', 'group:role'],
  ['/groups/7/members/roles/create', 'group:roles:create'],
  ['/groups/7/members/invites/create', 'group:members:invites:create'],
  ['/signIn', 'guest:signIn'],
  ['/changelog', 'misc:changelog'],
])('%s opens %s', (path, expected) => expect(name(path)).toBe(expected))

test('the marketplace redirects to its experiences', async () => {
  await router.push('/groups/7/marketplace')
  expect(router.currentRoute.value.fullPath).toBe('/groups/7/marketplace/experiences')
  await router.push('/marketplace')
  expect(router.currentRoute.value.fullPath).toBe('/marketplace/experiences')
})

test('the back button of a role opens the list of roles and highlights the role', () => {
  const role = router.resolve('/groups/7/members/roles/3') as VisitedRoute
  const back = router.resolve(role.meta.backRoute!(role))
  expect(back.fullPath).toBe('/groups/7/members/roles?highlight=3')
})

test('pages have the sidebar and the navigation of their section', () => {
  const facts = (path: string) => {
    const { sidebarContext, sectionNav, requiresAuth } = router.resolve(path).meta
    return [sidebarContext, Boolean(sectionNav), requiresAuth]
  }
  expect(facts('/settings/devices')).toEqual(['none', false, true])
  expect(facts('/me/settings')).toEqual(['profile', true, true])
  expect(facts('/groups')).toEqual([undefined, false, true])
  expect(facts('/groups/7/chat')).toEqual(['group', true, true])
  expect(facts('/signUp')).toEqual([undefined, false, false])
})
