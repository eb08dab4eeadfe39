import type { RouteRecordRaw } from 'vue-router'
import { pageMeta } from './meta.ts'
import { pages } from './pages.ts'

export const miscRoutes: RouteRecordRaw[] = [
  {
    name: 'misc:changelog',
    path: '/changelog',
    component: pages.ChangelogView,
    meta: pageMeta('newspaper', 'locations.changelog'),
  },
  { name: 'misc:error', path: '/error', component: pages.ServerErrorView },
  {
    name: 'scratch',
    path: '/scratch',
    component: pages.ScratchView,
    meta: { backRoute: null, getName: 'Scratch', noScroll: true, requiresAuth: true },
  },
  { path: '/:any(.*/index.html)', redirect: '/' },
  { path: '/:any(.*)*', redirect: '/' },
]
