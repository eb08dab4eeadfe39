import type { Component } from 'vue'
import type { RouteLocationNormalizedLoaded, RouteLocationRaw } from 'vue-router'
import type * as P from '#protocol'
import { type AnyId, idValue } from '../util/ids.ts'

export const HOME_ROUTE_NAME = 'account:find'
export const SIGN_IN_ROUTE_NAME = 'guest:signIn'
export const BASE_ROUTE_NAME = 'base'
/** Storage key for the path of the last page that required a session. */
export const LAST_ROUTE_KEY = 'mirevo_last_route'

/** The route of a current or former page. */
export type VisitedRoute = RouteLocationNormalizedLoaded
/** Returns a text from the string table, with its placeholders filled in. The UI defines the valid keys. */
export type Translate = (key: any, ...values: any[]) => string
export type SidebarContext = 'group' | 'profile' | 'none'

declare module 'vue-router' {
  interface RouteMeta {
    /** Returns the target of the page's back button. Null for a page without a parent. */
    backRoute?: null | ((current: VisitedRoute) => RouteLocationRaw)
    /** 1 for the main page of a section, 2 for its subpages. */
    depth?: 1 | 2
    getName?: string | ((translate: Translate) => string)
    icon?: string
    /** Whether the page handles scrolling itself. */
    noScroll?: boolean
    quickActionMenu?: Component
    requiresAuth?: boolean
    requiresFeatures?: P.Id.FeatureId[]
    sectionNav?: Component
    sidebarContext?: SidebarContext
  }
}

export const groupChatRoute = (groupId: AnyId) => ({
  name: 'group:chat',
  params: { group: String(idValue(groupId)) },
})
export const friendsRoute = () => ({ name: 'account:friends' })
