import { defineStore } from 'pinia'
import { h, reactive, ref, shallowRef } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { routeParamNumber } from '../navigation/params.ts'
import { getRouter } from '../navigation/router.ts'
import { BASE_ROUTE_NAME, type Visit } from '../navigation/routes.ts'
import { SectionRouteMemory } from '../navigation/sectionMemory.ts'
import { getBaseRouteTarget, locationOf } from '../navigation/start.ts'
import { logError } from '../util/errors.ts'
import { useAccountStore } from './account.ts'
import { useGroupStore } from './group.ts'
import { useSplashscreenStore } from './splashscreen.ts'

const EmptyRouteView = { render: () => h('div') }

/** Where the page is, and what it is about. */
export const useRouteStore = defineStore('route', () => {
  /** Navigation waits on the empty base page. */
  const blockRoute = ref(false)
  const currentRoute = shallowRef<Visit | null>(null)
  /** By the profile's id. */
  const routeManagers = reactive(new Map()) as Map<number, SectionRouteMemory>

  /** What the active profile has open in each section. */
  function activeMemory() {
    const { activeProfile } = useAccountStore()
    if (!activeProfile) return null
    const { id } = activeProfile
    if (!routeManagers.has(id)) routeManagers.set(id, new SectionRouteMemory(id))
    return routeManagers.get(id)!
  }
  function setRoute(route: Visit) {
    currentRoute.value = route
    activeMemory()?.pushRoute(route)
  }
  const getDefaultRoute = (section: string) => SectionRouteMemory.getDefaultRoute(section)
  const getLastRoute = (section: string): RouteLocationRaw | undefined =>
    activeMemory()?.getLastRouteFor(section) ?? getDefaultRoute(section)

  /** Parks navigation on an empty page, or opens the way to where the user was. */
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

  /** The id that a route has as this parameter; without a route, the current one. */
  const idFrom =
    (parameter: string) =>
    (route?: Visit | null): number | null =>
      routeParamNumber(route ?? currentRoute.value, parameter)
  const getGroupId = idFrom('group')
  function getMessageId(route: Visit | null = currentRoute.value): number | null {
    const asked = { message: String(route?.query.message) }
    return idFrom('message')(route) || routeParamNumber({ params: asked }, 'message')
  }
  function getChatId(route: Visit | null = currentRoute.value): number | null {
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
