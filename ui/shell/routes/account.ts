import { friendsRoute, HOME_ROUTE_NAME } from '#client/navigation/routes.ts'
import { accountRouteMeta, type PageRoute } from './meta.ts'
import { ownerRoutes } from './owner.ts'

/** Options for pages that don't belong to a section. */
const withoutSection = { includeSectionNav: false, sidebarContext: 'none' } as const

export const accountRoutes: PageRoute[] = [
  ...ownerRoutes('account'),
  {
    name: 'account:events',
    path: '/events',
    component: () => import('#ui/screens/account/events/EventView.vue'),
    meta: accountRouteMeta('satellite-dish', 'locations.events', withoutSection),
  },
  {
    name: HOME_ROUTE_NAME,
    path: '/find',
    component: () => import('#ui/screens/social/find/FindView.vue'),
    meta: accountRouteMeta('search', 'navigation.find', withoutSection),
  },
  {
    path: '/friends',
    component: () => import('#ui/screens/social/friends/FriendWrapperView.vue'),
    children: [
      {
        name: 'account:friends',
        path: '',
        component: () => import('#ui/screens/social/friends/FriendsView.vue'),
        meta: accountRouteMeta('user-group', 'locations.friends', { depth: 1 }),
      },
      {
        name: 'account:friends:inboundRequests',
        path: 'inbound',
        component: () => import('#ui/screens/social/friends/InboundFriendRequestsView.vue'),
        meta: accountRouteMeta('user-group', 'locations.inboundFriendRequests', { depth: 1 }),
      },
      {
        name: 'account:friends:outboundRequests',
        path: 'outbound',
        component: () => import('#ui/screens/social/friends/OutboundFriendRequestsView.vue'),
        meta: accountRouteMeta('user-group', 'locations.outboundFriendRequests', { depth: 1 }),
      },
      {
        name: 'account:friends:create',
        path: 'request',
        component: () => import('#ui/screens/social/friends/CreateFriendRequestView.vue'),
        meta: accountRouteMeta('user-group', 'locations.createFriendRequest', { back: friendsRoute, depth: 2 }),
      },
    ],
  },
  {
    path: '/settings',
    component: () => import('#ui/screens/account/settings/SettingsWrapperView.vue'),
    children: [
      {
        name: 'account:settings',
        path: '',
        component: () => import('#ui/screens/account/settings/SettingsView.vue'),
        meta: accountRouteMeta('gear', 'locations.settings', { ...withoutSection, depth: 1 }),
      },
      {
        name: 'account:settings:devices',
        path: 'devices',
        component: () => import('#ui/screens/account/settings/DevicesView.vue'),
        meta: accountRouteMeta('computer-speaker', 'locations.devices', { ...withoutSection, depth: 2 }),
      },
    ],
  },
  {
    name: 'account:me:settings',
    path: '/me/settings',
    component: () => import('#ui/screens/account/me/AccountSettingsView.vue'),
    meta: accountRouteMeta('gear', 'locations.accountSettings', { depth: 1 }),
  },
]
