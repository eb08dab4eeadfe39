import {
  type ComputedRef,
  computed,
  type InjectionKey,
  inject,
  type MaybeRefOrGetter,
  provide,
  type Ref,
  ref,
  shallowRef,
  toValue,
  useId,
  watch,
} from 'vue'
import { filterBySearch } from '#client/util/lists.ts'
import { t } from '../i18n/i18n.ts'
import { type EntitySearchEntry, EntitySearchType, loadEntries } from './entries.ts'

export type InteractionMode = 'select' | 'view'
interface EntitySearchOptions {
  /** All types if empty or undefined. */
  allowedSearchTypes?: MaybeRefOrGetter<EntitySearchType[] | undefined>
  determineActive?(entry: EntitySearchEntry): boolean
  disabled?: MaybeRefOrGetter<boolean>
  filter?(entry: EntitySearchEntry): boolean
  interactionMode?: MaybeRefOrGetter<InteractionMode | undefined>
  onAddItem?(entry: EntitySearchEntry): void
  onRemoveItem?(entry: EntitySearchEntry): void
  placeholder?: MaybeRefOrGetter<string | undefined>
}
interface EntitySearchContext {
  activeSearchType: Ref<EntitySearchType>
  allowedSearchTypes: ComputedRef<Set<EntitySearchType>>
  determineActive(entry: EntitySearchEntry): boolean
  disabled: ComputedRef<boolean>
  EntitySearchType: typeof EntitySearchType
  filteredResults: ComputedRef<EntitySearchEntry[]>
  /** Returns the ID of an entry's element. The focus can follow it when the entry is selected and moves. */
  idOf(entry: EntitySearchEntry): string
  interactionMode: ComputedRef<InteractionMode>
  loadError: Ref<unknown>
  loading: Ref<boolean>
  placeholder: ComputedRef<string | undefined>
  query: Ref<string>
  results: Ref<EntitySearchEntry[]>
  selected: ComputedRef<EntitySearchEntry[]>
  setActiveSearchType(type: EntitySearchType): void
  t: typeof t
  addItem(entry: EntitySearchEntry): void
  removeItem(entry: EntitySearchEntry): void
}

const ALL_TYPES = [EntitySearchType.Accounts, EntitySearchType.Catalogs, EntitySearchType.Groups]

/** Loads entities, filters them by a query, and handles their selection. */
export function useEntitySearch(options: EntitySearchOptions = {}): EntitySearchContext {
  const { determineActive = () => false, onAddItem, onRemoveItem } = options
  const id = useId()
  const activeSearchType = ref(EntitySearchType.Accounts)
  const results = shallowRef<EntitySearchEntry[]>([])
  const query = ref('')
  const loading = ref(false)
  const loadError = shallowRef<unknown>(null)

  const allowedSearchTypes = computed(() => {
    const allowed = toValue(options.allowedSearchTypes)
    return new Set(allowed?.length ? allowed : ALL_TYPES)
  })
  const interactionMode = computed(() => toValue(options.interactionMode) ?? 'select')
  const selected = computed(() => results.value.filter(determineActive))
  const filteredResults = computed(() => {
    const { filter } = options
    const offered = filter ? results.value.filter(entry => filter(entry) && !determineActive(entry)) : results.value
    return filterBySearch(offered, query.value, ({ label }) => label)
  })

  let lastLoad = 0
  async function load(type: EntitySearchType) {
    const thisLoad = ++lastLoad
    loading.value = true
    loadError.value = null
    try {
      const entries = await loadEntries(type)
      if (thisLoad === lastLoad) results.value = entries.sort((a, b) => a.label.localeCompare(b.label))
    } catch (error) {
      if (thisLoad === lastLoad) loadError.value = error
    }
    if (thisLoad === lastLoad) loading.value = false
  }
  function setActiveSearchType(type: EntitySearchType) {
    activeSearchType.value = type
  }
  watch(
    allowedSearchTypes,
    allowed => {
      if (!allowed.has(activeSearchType.value)) setActiveSearchType([...allowed][0]!)
    },
    { immediate: true },
  )
  watch(activeSearchType, load, { immediate: true })

  const canChange = (entry: EntitySearchEntry, isActive: boolean) =>
    interactionMode.value === 'select' && determineActive(entry) === isActive
  return {
    activeSearchType,
    allowedSearchTypes,
    determineActive,
    disabled: computed(() => toValue(options.disabled) ?? false),
    EntitySearchType,
    filteredResults,
    idOf: ({ key }) => `${id}-${key}`,
    interactionMode,
    loadError,
    loading,
    placeholder: computed(() => toValue(options.placeholder)),
    query,
    results,
    selected,
    setActiveSearchType,
    t,
    addItem(entry) {
      if (canChange(entry, false)) onAddItem?.(entry)
    },
    removeItem(entry) {
      if (canChange(entry, true)) onRemoveItem?.(entry)
    },
  }
}

export const ENTITY_SEARCH_CONTEXT_KEY: InjectionKey<EntitySearchContext> = Symbol('ENTITY_SEARCH_CONTEXT_KEY')
export function provideEntitySearchContext(options: EntitySearchOptions) {
  const context = useEntitySearch(options)
  provide(ENTITY_SEARCH_CONTEXT_KEY, context)
  return context
}
/** Returns the context of the surrounding search, or else a new one. */
export const injectEntitySearchContext = () => inject(ENTITY_SEARCH_CONTEXT_KEY, () => useEntitySearch(), true)
