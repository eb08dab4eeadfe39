import { computed, type MaybeRefOrGetter, ref, toValue, watch } from 'vue'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'
import { t } from '#ui/kit/i18n/i18n.ts'

export interface SidebarTab {
  identifier: string
  label: string
  icon: string
  disabled: boolean
  searchable: boolean
}
interface Options {
  tabs: MaybeRefOrGetter<SidebarTab[]>
  activeTab: MaybeRefOrGetter<string | null>
  selectTab(identifier: string): void
}

function createCreatorSidebar({ tabs, activeTab: given, selectTab }: Options) {
  const activeTabIdentifier = computed(() => toValue(given))
  /** The active tab, or the first one if none is active. */
  const activeTab = computed(() => {
    const all = toValue(tabs)
    const identifier = activeTabIdentifier.value ?? all[0]?.identifier
    return all.find(tab => tab.identifier === identifier) ?? null
  })
  const query = ref('')
  const searching = ref(false)
  /** Shows or hides the search field. Toggles it if the argument isn't a boolean, but an event for example. */
  function toggleSearching(wanted?: unknown) {
    searching.value = typeof wanted === 'boolean' ? wanted : !searching.value
    if (!searching.value) query.value = ''
  }
  watch(
    () => activeTab.value?.identifier,
    () => toggleSearching(false),
  )
  return {
    tabs: computed(() => toValue(tabs)),
    activeTabIdentifier,
    activeTab,
    query,
    searching,
    selectTab,
    toggleSearching,
    t,
  }
}
export const { provideContext: provideCreatorSidebarContext, injectContext: injectCreatorSidebarContext } =
  createInjectionContext('creatorSidebar', createCreatorSidebar)
