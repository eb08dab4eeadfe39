import type { RouteRecordRaw } from 'vue-router'
import { friendsRoute, HOME_ROUTE_NAME } from '#client/navigation/routes.ts'
import { accountRouteMeta } from './meta.ts'
import { pages } from './pages.ts'

/** Pages that belong to no section. */
const alone = { includeSectionNav: false, sidebarContext: 'none' } as const

export const accountRoutes: RouteRecordRaw[] = [
  {
    name: 'account:drive',
    path: '/drive',
    component: pages.DriveView,
    meta: accountRouteMeta('hard-drive', 'locations.drive', { depth: 1 }),
  },
  {
    name: 'account:events',
    path: '/events',
    component: pages.EventView,
    meta: accountRouteMeta('satellite-dish', 'locations.events', alone),
  },
  {
    name: HOME_ROUTE_NAME,
    path: '/find',
    component: pages.FindView,
    meta: accountRouteMeta('search', 'navigation.find', alone),
  },
  {
    path: '/friends',
    component: pages.FriendWrapperView,
    children: [
      {
        name: 'account:friends:create',
        path: 'request',
        component: pages.CreateFriendRequestView,
        meta: accountRouteMeta('user-group', 'locations.createFriendRequest', { back: friendsRoute, depth: 2 }),
      },
      {
        name: 'account:friends',
        path: '',
        component: pages.FriendsView,
        meta: accountRouteMeta('user-group', 'locations.friends', { depth: 1 }),
      },
      {
        name: 'account:friends:inboundRequests',
        path: 'inbound',
        component: pages.InboundFriendRequestsView,
        meta: accountRouteMeta('user-group', 'locations.inboundFriendRequests', { depth: 1 }),
      },
      {
        name: 'account:friends:outboundRequests',
        path: 'outbound',
        component: pages.OutboundFriendRequestsView,
        meta: accountRouteMeta('user-group', 'locations.outboundFriendRequests', { depth: 1 }),
      },
    ],
  },
  {
    path: '/settings',
    component: pages.SettingsWrapperView,
    children: [
      {
        name: 'account:settings:devices',
        path: 'devices',
        component: pages.DevicesView,
        meta: accountRouteMeta('computer-speaker', 'locations.devices', { ...alone, depth: 2 }),
      },
      {
        name: 'account:settings',
        path: '',
        component: pages.SettingsView,
        meta: accountRouteMeta('gear', 'locations.settings', { ...alone, depth: 1 }),
      },
    ],
  },
  {
    path: '/library',
    component: pages.LibrariesWrapperView,
    children: [
      {
        name: 'account:library',
        path: '',
        component: pages.LibraryView,
        meta: accountRouteMeta('books', 'locations.library', { depth: 1 }),
      },
    ],
  },
  {
    path: '/marketplace',
    component: pages.MarketplaceWrapperView,
    children: [
      {
        name: 'account:marketplace:experiences',
        path: 'experiences',
        component: pages.MarketplaceExperiencesView,
        meta: accountRouteMeta('store', 'locations.marketplaceExperiences', { depth: 1 }),
      },
      { name: 'account:marketplace:home', path: '', redirect: '/marketplace/experiences' },
    ],
  },
  {
    path: '/notifications',
    component: pages.NotificationsWrapperView,
    children: [
      {
        name: 'account:notifications',
        path: '',
        component: pages.NotificationsView,
        meta: accountRouteMeta('bell', 'locations.notifications', { depth: 1 }),
      },
      {
        name: 'account:notifications:preferences',
        path: 'preferences',
        component: pages.AccountNotificationPreferencesView,
        meta: accountRouteMeta('bell', 'locations.notificationPreferences', { depth: 1 }),
      },
    ],
  },
  {
    name: 'account:me:settings',
    path: '/me/settings',
    component: pages.AccountSettingsView,
    meta: accountRouteMeta('gear', 'locations.accountSettings', { depth: 1 }),
  },
]
