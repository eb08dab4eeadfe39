import type { RouteRecordRaw } from 'vue-router'
import { pageMeta } from './meta.ts'

export const miscRoutes: RouteRecordRaw[] = [
  {
    name: 'misc:changelog',
    path: '/changelog',
    component: () => import('../pages/ChangelogView.vue'),
    meta: pageMeta('newspaper', 'locations.changelog'),
  },
  { name: 'misc:error', path: '/error', component: () => import('../pages/ServerErrorView.vue') },
  {
    name: 'scratch',
    path: '/scratch',
    component: () => import('#ui/look/ScratchView.vue'),
    meta: { backRoute: null, getName: 'ScratchView', noScroll: true, requiresAuth: true },
  },
  { path: '/:any(.*/index.html)', redirect: '/' },
  { path: '/:any(.*)*', redirect: '/' },
]
