import { defineAsyncComponent } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import type { Visit } from '#client/navigation/routes.ts'
import { groupRouteMeta, pageMeta } from './meta.ts'
import { pages } from './pages.ts'

const GroupsQAM = defineAsyncComponent(() => import('#ui/screens/social/groups/GroupsQAM.vue'))

const groupRoutePath = (path: string) => `/groups/:group/${path}`
const sameGroup = (name: string) => (current: Visit) => ({ name, params: { group: current.params.group } })

export const groupRoutes: RouteRecordRaw[] = [
  {
    name: 'group:chat',
    path: groupRoutePath('chat'),
    component: pages.GroupChatView,
    meta: groupRouteMeta('comments', 'chat', { depth: 1, noScroll: true }),
  },
  {
    name: 'group:drive',
    path: groupRoutePath('drive'),
    component: pages.DriveView,
    meta: groupRouteMeta('hard-drive', 'drive', { depth: 1 }),
  },
  {
    name: 'group:groups',
    path: '/groups',
    component: pages.GroupsView,
    meta: { ...pageMeta('users', 'locations.groups'), quickActionMenu: GroupsQAM },
  },
  {
    path: groupRoutePath('library'),
    component: pages.LibrariesWrapperView,
    children: [
      {
        name: 'group:library',
        path: '',
        component: pages.LibraryView,
        meta: groupRouteMeta('books', 'library', { depth: 1 }),
      },
    ],
  },
  {
    path: groupRoutePath('members'),
    component: pages.GroupMembersWrapperView,
    children: [
      {
        name: 'group:members:invites:create',
        path: 'invites/create',
        component: pages.GroupCreateInviteView,
        meta: groupRouteMeta('crown', 'createInvite', { back: sameGroup('group:members'), depth: 2 }),
      },
      {
        name: 'group:roles:create',
        path: 'roles/create',
        component: pages.GroupCreateRoleView,
        meta: groupRouteMeta('crown', 'createRole', { back: sameGroup('group:roles'), depth: 2 }),
      },
      {
        name: 'group:members',
        path: '',
        component: pages.GroupMembersView,
        meta: groupRouteMeta('user-group', 'members', { depth: 1 }),
      },
      {
        name: 'group:role',
        path: 'roles/:role',
        component: pages.GroupRoleView,
        meta: groupRouteMeta('crown', 'role', {
          back: current => ({ ...sameGroup('group:roles')(current), query: { highlight: current.params.role } }),
          depth: 2,
        }),
      },
      {
        name: 'group:roles',
        path: 'roles',
        component: pages.GroupRolesView,
        meta: groupRouteMeta('crown', 'roles', { depth: 1 }),
      },
    ],
  },
  {
    path: groupRoutePath('marketplace'),
    component: pages.MarketplaceWrapperView,
    children: [
      {
        name: 'group:marketplace:experiences',
        path: 'experiences',
        component: pages.MarketplaceExperiencesView,
        meta: groupRouteMeta('store', 'marketplaceExperiences', { depth: 1 }),
      },
      {
        name: 'group:marketplace:home',
        path: '',
        redirect: to => ({ name: 'group:marketplace:experiences', params: { group: to.params.group } }),
      },
    ],
  },
  {
    path: groupRoutePath('notifications'),
    component: pages.NotificationsWrapperView,
    children: [
      {
        name: 'group:notifications',
        path: '',
        component: pages.NotificationsView,
        meta: groupRouteMeta('bell', 'notifications', { depth: 1 }),
      },
      {
        name: 'group:notifications:preferences',
        path: 'preferences',
        component: pages.GroupNotificationPreferencesView,
        meta: groupRouteMeta('bell', 'notificationPreferences', { depth: 1 }),
      },
    ],
  },
  {
    name: 'group:search',
    path: groupRoutePath('search'),
    component: pages.GroupSearchView,
    meta: groupRouteMeta('search', 'search', { depth: 1 }),
  },
]
