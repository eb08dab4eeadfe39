import { defineStore } from 'pinia'
import { h, reactive, ref, shallowRef } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { getBaseRouteTarget, locationOf } from '../navigation/initialRoute.ts'
import { routeParamNumber } from '../navigation/params.ts'
import { getRouter } from '../navigation/router.ts'
import { BASE_ROUTE_NAME, type VisitedRoute } from '../navigation/routes.ts'
import { SectionRouteMemory } from '../navigation/sectionMemory.ts'
import { logError } from '../util/errors.ts'
import { useAccountStore } from './account.ts'
import { useGroupStore } from './group.ts'
import { useSplashscreenStore } from './splashscreen.ts'

const EmptyRouteView = { render: () => h('div') }

/** The current route, and the IDs of the entities that it names. */
export const useRouteStore = defineStore('route', () => {
  /** Whether navigation is held on the empty base page. */
  const blockRoute = ref(false)
  const currentRoute = shallowRef<VisitedRoute | null>(null)
  /** Keyed by profile ID. */
  const routeManagers = reactive(new Map()) as Map<number, SectionRouteMemory>

  /** Returns the last routes of the active profile in each section. */
  function activeMemory() {
    const { activeProfile } = useAccountStore()
    if (!activeProfile) return null
    const { id } = activeProfile
    if (!routeManagers.has(id)) routeManagers.set(id, new SectionRouteMemory(id))
    return routeManagers.get(id)!
  }
  function setRoute(route: VisitedRoute) {
    currentRoute.value = route
    activeMemory()?.pushRoute(route)
  }
  const getDefaultRoute = (section: string) => SectionRouteMemory.getDefaultRoute(section)
  const getLastRoute = (section: string): RouteLocationRaw | undefined =>
    activeMemory()?.getLastRouteFor(section) ?? getDefaultRoute(section)

  /** Holds navigation on an empty page, or releases it and redirects the base page to the user's last page. */
  function setBlockRoute(block: boolean, navigate = false) {
    blockRoute.value = block
    const base = { name: BASE_ROUTE_NAME, path: '/' }
    const router = getRouter()
    if (block) router.addRoute({ ...base, component: EmptyRouteView })
    else {
      useSplashscreenStore().hideSplashscreen()
      router.addRoute({ ...base, redirect: locationOf(getBaseRouteTarget()) })
    }
    if (block || navigate) router.push({ name: BASE_ROUTE_NAME }).catch(logError)
  }

  /** Returns a function that reads an ID from a parameter of a route, by default the current one. */
  const idFrom =
    (parameter: string) =>
    (route?: VisitedRoute | null): number | null =>
      routeParamNumber(route ?? currentRoute.value, parameter)
  const getGroupId = idFrom('group')
  function getMessageId(route: VisitedRoute | null = currentRoute.value): number | null {
    const queried = { message: String(route?.query.message) }
    return idFrom('message')(route) || routeParamNumber({ params: queried }, 'message')
  }
  function getChatId(route: VisitedRoute | null = currentRoute.value): number | null {
    const groupId = route?.name === 'group:chat' ? getGroupId(route) : null
    return groupId === null ? null : (useGroupStore().getGroup(groupId)?.chatId ?? null)
  }

  function $reset() {
    blockRoute.value = false
    currentRoute.value = null
  }
  return {
    blockRoute,
    currentRoute,
    routeManagers,
    setRoute,
    getDefaultRoute,
    getLastRoute,
    setBlockRoute,
    getAssetId: idFrom('asset'),
    getCatalogId: idFrom('catalog'),
    getEmojiId: idFrom('emoji'),
    getExperienceId: idFrom('experience'),
    getCreationListId: idFrom('experienceList'),
    getGalleryId: idFrom('gallery'),
    getGroupId,
    getLibraryId: idFrom('library'),
    getOrderId: idFrom('order'),
    getPlayId: idFrom('play'),
    getProductId: idFrom('product'),
    getReactablesId: idFrom('reactables'),
    getRoleId: idFrom('role'),
    getWalletId: idFrom('wallet'),
    getMessageId,
    getChatId,
    $reset,
  }
})
