import { type ComputedRef, computed, type Ref, ref } from 'vue'
import type { RouteLocationNormalizedLoaded } from 'vue-router'
import type { useAppLayoutStore } from '../base/appLayout.ts'
import { createInjectionContext } from '../base/injectionContext.ts'
import type { MenuConfig } from '../menus/menu.ts'
import { hasSafeAreaAtTop, useBackControl } from './backControl.ts'
import type { Tab, TabBarConfig } from './tab.ts'

interface TabBarContext {
  /** The visible tabs, prominent ones first. */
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

function createContext(config: Readonly<Ref<TabBarConfig>>): TabBarContext {
  const isShown = (tab: Tab) => tab.type !== 'conditional' || tab.condition?.() === true
  const tabs = computed(() => {
    const shown = config.value.tabs.filter(isShown)
    return [...shown.filter(tab => tab.prominent), ...shown.filter(tab => !tab.prominent)]
  })
  const addableOptions = computed(() => config.value.tabs.filter(tab => tab.onAdd && !isShown(tab)))
  const drawerIsOpen = ref(false)
  return {
    ...useBackControl(),
    tabs,
    addableOptions,
    addableDropdownConfig: computed(() => ({
      options: addableOptions.value.map(({ icon, name, onAdd }) => ({ icon, label: name, onSelect: () => onAdd?.() })),
    })),
    shouldCurveProminentTabs: hasSafeAreaAtTop(),
    drawerIsOpen,
    closeDrawer() {
      drawerIsOpen.value = false
    },
  }
}

export const useTabBarContext = createInjectionContext('TabBar', createContext)
