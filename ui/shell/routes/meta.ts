import { defineAsyncComponent } from 'vue'
import type {
  RouteLocationRaw,
  RouteMeta,
  RouteRecordRedirect,
  RouteRecordSingleView,
  RouteRecordSingleViewWithChildren,
} from 'vue-router'
import type { SidebarContext, VisitedRoute } from '#client/navigation/routes.ts'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'

const AccountQAM = defineAsyncComponent(() => import('#ui/screens/account/AccountQAM.vue'))
const AccountSectionNav = defineAsyncComponent(() => import('#ui/screens/account/AccountSectionNav.vue'))
const GroupQAM = defineAsyncComponent(() => import('#ui/screens/social/group/GroupQAM.vue'))
const GroupSectionNav = defineAsyncComponent(() => import('#ui/screens/social/group/GroupSectionNav.vue'))

/** A page with its name and metadata, or a wrapper for several pages. */
export type PageRoute =
  | ((RouteRecordSingleView | RouteRecordRedirect) & { name: string; meta: RouteMeta })
  | (RouteRecordSingleViewWithChildren & { name?: undefined; meta?: undefined; children: PageRoute[] })

interface Options {
  back?: (current: VisitedRoute) => RouteLocationRaw
  depth?: 1 | 2
  noScroll?: boolean
}

export const GUEST_ROUTE_META: RouteMeta = { backRoute: null, requiresAuth: false }

/** `name` is a key of the string table, below `routes`. */
export const pageMeta = (icon: string, name: TextKeyIn<'routes'>, { back, ...options }: Options = {}): RouteMeta => ({
  backRoute: back ?? null,
  getName: () => t(`routes.${name}`),
  icon,
  requiresAuth: true,
  ...options,
})

export const groupRouteMeta = (icon: string, name: TextKeyIn<'routes'>, options?: Options): RouteMeta => ({
  ...pageMeta(icon, name, options),
  quickActionMenu: GroupQAM,
  sectionNav: GroupSectionNav,
  sidebarContext: 'group',
})

export const accountRouteMeta = (
  icon: string,
  name: TextKeyIn<'routes'>,
  {
    includeSectionNav = true,
    sidebarContext = 'profile',
    ...options
  }: Options & { includeSectionNav?: boolean; sidebarContext?: SidebarContext } = {},
): RouteMeta => ({
  ...pageMeta(icon, name, options),
  quickActionMenu: AccountQAM,
  sectionNav: includeSectionNav ? AccountSectionNav : undefined,
  sidebarContext,
})
