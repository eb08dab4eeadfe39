import { defineStore } from 'pinia'
import { reactive, ref, shallowRef } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { routeParamNumber } from '../navigation/params.ts'
import type { Visit } from '../navigation/routes.ts'
import { SectionRouteMemory } from '../navigation/sectionMemory.ts'
import { unbuilt } from '../unbuilt.ts'

/** Where the page is, and what it is about. */
export const useRouteStore = defineStore('route', () => {
  /** Navigation waits on the empty base page. */
  const blockRoute = ref(false)
  const currentRoute = shallowRef<Visit | null>(null)
  /** By the profile's id. */
  const routeManagers = reactive(new Map()) as Map<number, SectionRouteMemory>

  const setRoute: (route: Visit) => void = unbuilt
  const getDefaultRoute = (section: string) => SectionRouteMemory.getDefaultRoute(section)
  const getLastRoute: (section: string) => RouteLocationRaw | undefined = unbuilt
  const setBlockRoute: (block: boolean, navigate?: boolean) => void = unbuilt

  /** The id that a route has as this parameter; without a route, the current one. */
  const idFrom =
    (parameter: string) =>
    (route?: Visit | null): number | null =>
      routeParamNumber(route ?? currentRoute.value, parameter)
  const getMessageId: (route?: Visit | null) => number | null = unbuilt
  const getChatId: (route?: Visit | null) => number | null = unbuilt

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
    getGroupId: idFrom('group'),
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
