import { accountRouteMeta, groupRouteMeta, type PageRoute } from './meta.ts'

/** Returns the routes of the pages that both accounts and groups have. */
export function ownerRoutes(owner: 'account' | 'group'): PageRoute[] {
  const [base, meta] = owner === 'group' ? ['/groups/:group', groupRouteMeta] : ['', accountRouteMeta]
  return [
    {
      name: `${owner}:drive`,
      path: `${base}/drive`,
      component: () => import('#ui/screens/account/DriveView.vue'),
      meta: meta('hard-drive', 'locations.drive', { depth: 1 }),
    },
    {
      path: `${base}/library`,
      component: () => import('#ui/screens/account/library/LibrariesWrapperView.vue'),
      children: [
        {
          name: `${owner}:library`,
          path: '',
          component: () => import('#ui/screens/account/library/LibraryView.vue'),
          meta: meta('books', 'locations.library', { depth: 1 }),
        },
      ],
    },
    {
      path: `${base}/marketplace`,
      component: () => import('#ui/screens/account/marketplace/MarketplaceWrapperView.vue'),
      children: [
        {
          name: `${owner}:marketplace:home`,
          path: '',
          redirect: ({ params }) => ({ name: `${owner}:marketplace:experiences`, params }),
          meta: meta('store', 'locations.marketplace'),
        },
        {
          name: `${owner}:marketplace:experiences`,
          path: 'experiences',
          component: () => import('#ui/screens/account/marketplace/MarketplaceExperiencesView.vue'),
          meta: meta('store', 'locations.marketplaceExperiences', { depth: 1 }),
        },
      ],
    },
    {
      path: `${base}/notifications`,
      component: () => import('#ui/screens/account/notifications/NotificationsWrapperView.vue'),
      children: [
        {
          name: `${owner}:notifications`,
          path: '',
          component: () => import('#ui/screens/account/notifications/NotificationsView.vue'),
          meta: meta('bell', 'locations.notifications', { depth: 1 }),
        },
        {
          name: `${owner}:notifications:preferences`,
          path: 'preferences',
          component:
            owner === 'group'
              ? () => import('#ui/screens/account/notifications/GroupNotificationPreferencesView.vue')
              : () => import('#ui/screens/account/notifications/AccountNotificationPreferencesView.vue'),
          meta: meta('bell', 'locations.notificationPreferences', { depth: 1 }),
        },
      ],
    },
  ]
}
