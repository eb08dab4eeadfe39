import { createRouter, createWebHistory, type RouterHistory } from 'vue-router'
import { RouteModule, registerRoutes } from '#client/navigation/registry.ts'
import { accountRoutes } from './account.ts'
import { groupRoutes } from './group.ts'
import { guestRoutes } from './guest.ts'
import { miscRoutes } from './misc.ts'

const tables = [
  [RouteModule.Account, accountRoutes],
  [RouteModule.Group, groupRoutes],
  [RouteModule.Guest, guestRoutes],
  [RouteModule.Misc, miscRoutes],
] as const

/** The page's one router; tests give it a history of their own. */
export const createAppRouter = (history: RouterHistory = createWebHistory()) =>
  createRouter({ history, routes: tables.flatMap(([module, routes]) => registerRoutes(module, routes).routes) })
