import { defineAsyncComponent } from 'vue'
import type { VisitedRoute } from '#client/navigation/routes.ts'
import { groupRouteMeta, pageMeta, type PageRoute } from './meta.ts'
import { ownerRoutes } from './owner.ts'

const GroupsQAM = defineAsyncComponent(() => import('#ui/screens/social/groups/GroupsQAM.vue'))

const groupRoutePath = (path: string) => `/groups/:group/${path}`
const sameGroup = (name: string) => (current: VisitedRoute) => ({ name, params: { group: current.params.group } })

export const groupRoutes: PageRoute[] = [
  ...ownerRoutes('group'),
  {
    name: 'group:chat',
    path: groupRoutePath('chat'),
    component: () => import('#ui/chat/frame/GroupChatView.vue'),
    meta: groupRouteMeta('comments', 'locations.chat', { depth: 1, noScroll: true }),
  },
  {
    name: 'group:groups',
    path: '/groups',
    component: () => import('#ui/screens/social/groups/GroupsView.vue'),
    meta: { ...pageMeta('users', 'locations.groups'), quickActionMenu: GroupsQAM },
  },
  {
    path: groupRoutePath('members'),
    component: () => import('#ui/screens/social/members/GroupMembersWrapperView.vue'),
    children: [
      {
        name: 'group:members',
        path: '',
        component: () => import('#ui/screens/social/members/GroupMembersView.vue'),
        meta: groupRouteMeta('user-group', 'locations.members', { depth: 1 }),
      },
      {
        name: 'group:roles',
        path: 'roles',
        component: () => import('#ui/screens/social/roles/GroupRolesView.vue'),
        meta: groupRouteMeta('crown', 'locations.roles', { depth: 1 }),
      },
      {
        name: 'group:members:invites:create',
        path: 'invites/create',
        component: () => import('#ui/screens/social/group/GroupCreateInviteView.vue'),
        meta: groupRouteMeta('crown', 'locations.createInvite', { back: sameGroup('group:members'), depth: 2 }),
      },
      {
        name: 'group:roles:create',
        path: 'roles/create',
        component: () => import('#ui/screens/social/roles/GroupCreateRoleView.vue'),
        meta: groupRouteMeta('crown', 'locations.createRole', { back: sameGroup('group:roles'), depth: 2 }),
      },
      {
        name: 'group:role',
        path: 'roles/:role',
        component: () => import('#ui/screens/social/roles/GroupRoleView.vue'),
        meta: groupRouteMeta('crown', 'locations.role', {
          back: current => ({ ...sameGroup('group:roles')(current), query: { highlight: current.params.role } }),
          depth: 2,
        }),
      },
    ],
  },
  {
    name: 'group:search',
    path: groupRoutePath('search'),
    component: () => import('#ui/screens/social/group/GroupSearchView.vue'),
    meta: groupRouteMeta('search', 'locations.search', { depth: 1 }),
  },
]
