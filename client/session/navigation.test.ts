import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'
import * as P from '#protocol'
import { releaseQueue } from '../stores/afterInitialization.ts'
import { storeRequester } from '../identity/requesterStorage.ts'
import { useAccountStore } from '../stores/account.ts'
import { useAuthStore } from './auth.ts'
import { useDockStore } from '../stores/dock.ts'
import { useFeaturesStore } from '../stores/features.ts'
import { useRouteStore } from '../stores/route.ts'
import { requesterOf } from '../testing.ts'
import { pageStorage } from '../util/stored.ts'
import { RouterPlugins } from '../navigation/plugins.ts'
import { registerRoutes, RouteModule, routeRegistry } from '../navigation/registry.ts'
import { isCurrentRoute, provideRouter } from '../navigation/router.ts'
import { groupChatRoute, type VisitedRoute } from '../navigation/routes.ts'
import { LAST_ROUTE_KEY } from '../navigation/routes.ts'
import { registerRouterPlugins } from './tracking.ts'

const page = (name: string, path: string, meta: RouteRecordRaw['meta'] = {}): RouteRecordRaw => ({
  name,
  path,
  meta,
  component: {},
})
const requiresAuth = true
const { routes: accountRoutes } = registerRoutes(RouteModule.Account, [
  page('account:find', '/find', { requiresAuth, sidebarContext: 'none', icon: 'globe', getName: t => t('find') }),
  page('account:friends', '/friends', { requiresAuth, sidebarContext: 'profile' }),
  page('account:labs', '/labs', { requiresAuth, requiresFeatures: [new P.Id.FeatureId(4)] }),
])
const { routes: groupRoutes } = registerRoutes(RouteModule.Group, [
  {
    path: '/groups/:group',
    component: {},
    children: [page('group:chat', 'chat', { requiresAuth, sidebarContext: 'group' })],
  },
])
const { routes: guestRoutes } = registerRoutes(RouteModule.Guest, [
  page('guest:signIn', '/signIn', { requiresAuth: false }),
  page('guest:labs', '/tryLabs', { requiresFeatures: [new P.Id.FeatureId(4)] }),
])

const requester = requesterOf()

/** Creates a router with the navigation guards, as the page does. */
async function open(path: string, signedIn = true) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [...accountRoutes, ...groupRoutes, ...guestRoutes],
  })
  provideRouter(router)
  setActivePinia(createPinia())
  await storeRequester(signedIn ? requester : null)
  useAuthStore().requester = signedIn ? requester : null
  if (signedIn) {
    useAccountStore().setAccount(new P.Account.Account({ id: new P.Id.AccountId(1) }), null)
    useAccountStore().setProfile(1, new P.Account.Profile())
  }
  await router.push(path)
  router.beforeEach(async (to, from) => {
    let result: Awaited<ReturnType<(typeof RouterPlugins.beforeHooks)[number]>>
    for (const hook of RouterPlugins.beforeHooks) result = (await hook(to, from)) ?? result
    return result
  })
  router.afterEach((to, from, failure) => {
    for (const hook of RouterPlugins.afterHooks) hook(to, from, failure || undefined)
  })
  await registerRouterPlugins()
  return router
}

beforeEach(() => {
  pageStorage.remove(LAST_ROUTE_KEY)
  releaseQueue()
})

it('finds registered routes by name, but not their unnamed parents', () => {
  const translate = (key: string) => key.toUpperCase()
  expect([routeRegistry.getName('account:find', translate), routeRegistry.getIcon({ name: 'account:find' })]).toEqual([
    'FIND',
    'globe',
  ])
  expect(routeRegistry.getModuleForRoute('group:chat')).toBe(RouteModule.Group)
  expect(routeRegistry.getModuleForRoute('nowhere')).toBeNull()
  expect([...routeRegistry.getRoutesForModule(RouteModule.Guest)]).toEqual(['guest:signIn', 'guest:labs'])
  expect([routeRegistry.getRouteMeta({ name: undefined }), routeRegistry.getName('group', translate)]).toEqual([
    null,
    '',
  ])
})

describe('navigation', () => {
  it.each([
    ['opens a page for a signed-in user', '/friends', true, '/friends'],
    ['redirects a signed-in user from a page whose feature is off', '/labs', true, '/find'],
    ['redirects a signed-in user from a path without a page', '/groups/3', true, '/find'],
    ['opens a public page for a signed-out user', '/signIn', false, '/signIn'],
    ['redirects a signed-out user from a page that needs a session', '/friends', false, '/signIn'],
    ['redirects a signed-out user from a path without a page', '/groups/3', false, '/signIn'],
  ])('%s', async (_, path, signedIn, reached) => {
    const router = await open(signedIn ? '/find' : '/signIn', signedIn)
    await router.push(path)
    expect(router.currentRoute.value.path).toBe(reached)
  })

  it('opens a page whose feature is on', async () => {
    const router = await open('/find')
    useFeaturesStore().myFeatures.add(4)
    await router.push('/labs')
    expect(isCurrentRoute({ name: 'account:labs' })).toBe(true)
  })

  it('waits on the empty base page, then continues to the last page that needed a session', async () => {
    const router = await open('/find')
    await router.push('/groups/3/chat?message=4')
    await router.push('/signIn')
    const { setBlockRoute } = useRouteStore()
    setBlockRoute(true)
    await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
    setBlockRoute(false, true)
    await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/groups/3/chat'))
    expect([isCurrentRoute(groupChatRoute(3)), isCurrentRoute(groupChatRoute(4))]).toEqual([true, false])
  })

  it('does not return from the base page to a page that was refused', async () => {
    const router = await open('/find')
    useFeaturesStore().myFeatures.add(4)
    await router.push('/labs')
    useFeaturesStore().myFeatures.clear()
    useRouteStore().setBlockRoute(true)
    await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
    useRouteStore().setBlockRoute(false, true)
    await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/find'))
  })
})

it('reads IDs from the current route, and remembers the last routes', async () => {
  const router = await open('/friends')
  const route = useRouteStore()
  const dock = useDockStore()
  expect([dock.lastApp?.name, route.getGroupId(), dock.getLastRouteForGroup(3)]).toEqual([
    'me',
    null,
    groupChatRoute(3),
  ])
  await router.push('/groups/3/chat?message=4')
  expect([route.getGroupId(), route.getMessageId(), route.getRoleId()]).toEqual([3, 4, null])
  expect(route.getMessageId(router.resolve('/groups/3/chat?message=x') as VisitedRoute)).toBeNull()
  expect(dock.lastApp).toMatchObject({ name: 'group', id: 3, route: { path: '/groups/3/chat', query: {} } })
  expect(dock.getLastRouteForMe()).toMatchObject({ path: '/friends' })
  expect(route.getLastRoute('group')).toMatchObject({ name: 'group:chat' })
  expect([route.getLastRoute('none'), route.getLastRoute('somewhere')]).toEqual([{ name: 'account:find' }, undefined])
})

it('removes all hooks of an unregistered plugin', () => {
  RouterPlugins.registerPlugin({ name: 'Test', onAfterRouting() {} })
  const { length } = RouterPlugins.afterHooks
  expect([RouterPlugins.unregisterPlugin('Test'), RouterPlugins.unregisterPlugin('Test')]).toEqual([true, false])
  expect(RouterPlugins.afterHooks).toHaveLength(length - 1)
})
