import type { Component } from 'vue'
import type { RouteLocationNormalizedLoaded, RouteLocationRaw } from 'vue-router'
import type * as P from '#protocol'
import { type AnyId, idValue } from '../util/ids.ts'

export const HOME_ROUTE_NAME = 'account:find'
export const SIGN_IN_ROUTE_NAME = 'guest:signIn'
export const BASE_ROUTE_NAME = 'base'
/** Where a stored path is kept: that of the last page that needed a session. */
export const LAST_ROUTE_KEY = 'mirevo_last_route'

/** A page that is shown, or was. */
export type Visit = RouteLocationNormalizedLoaded
/** Fills the placeholders of a text of the string table. Which keys there are, the page knows. */
export type Translate = (key: any, ...values: any[]) => string
export type SidebarContext = 'group' | 'profile' | 'none'

declare module 'vue-router' {
  interface RouteMeta {
    /** Where the page's back control leads; null for a page without a parent. */
    backRoute?: null | ((current: Visit) => RouteLocationRaw)
    /** 1 for a section's own page, 2 for one below it. */
    depth?: 1 | 2
    getName?: string | ((translate: Translate) => string)
    icon?: string
    /** The page scrolls by itself. */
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
