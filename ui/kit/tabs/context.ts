import type { ComputedRef, Ref } from 'vue'
import type { RouteLocationNormalizedLoaded } from 'vue-router'
import { createInjectionContext } from '../base/injectionContext.ts'
import type { useAppLayoutStore } from '../base/appLayout.ts'
import type { MenuConfig } from '../menus/menu.ts'
import { unbuilt } from '../../unbuilt.ts'
import type { Tab, TabBarConfig } from './tab.ts'

export interface TabBarContext {
  /** Those that are visible, prominent ones first. */
  tabs: ComputedRef<Tab[]>
  addableOptions: ComputedRef<Tab[]>
  addableDropdownConfig: ComputedRef<MenuConfig>
  withBackRoute: ComputedRef<boolean>
  shouldCurveProminentTabs: boolean
  drawerIsOpen: Ref<boolean>
  route: RouteLocationNormalizedLoaded
  appLayoutStore: ReturnType<typeof useAppLayoutStore>
  goBack(): Promise<void>
  closeDrawer(): void
}
const createContext: (config: Readonly<Ref<TabBarConfig>>) => TabBarContext = unbuilt

export const useTabBarContext = createInjectionContext('TabBar', createContext)
