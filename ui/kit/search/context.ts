import { type ComputedRef, type InjectionKey, inject, type MaybeRefOrGetter, provide, type Ref } from 'vue'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { Catalog } from '#client/model/creatables/catalog.ts'
import { unbuilt } from '../../unbuilt.ts'

export enum EntitySearchType {
  Accounts = 0,
  Catalogs = 1,
  Groups = 2,
}
export type InteractionMode = 'select' | 'view'
export type SearchedEntity = AccountProfile | Catalog
export interface EntitySearchEntry {
  icon: string
  key: string
  label: string
  value: SearchedEntity
}
export interface EntitySearchOptions {
  /** All three when empty or absent. */
  allowedSearchTypes?: MaybeRefOrGetter<EntitySearchType[] | undefined>
  determineActive?(entry: EntitySearchEntry): boolean
  disabled?: MaybeRefOrGetter<boolean>
  filter?(entry: EntitySearchEntry): boolean
  interactionMode?: MaybeRefOrGetter<InteractionMode | undefined>
  onAddItem?(entry: EntitySearchEntry): void
  onRemoveItem?(entry: EntitySearchEntry): void
  placeholder?: MaybeRefOrGetter<string | undefined>
}
export interface EntitySearchContext {
  activeSearchType: Ref<EntitySearchType>
  allowedSearchTypes: ComputedRef<Set<EntitySearchType>>
  determineActive(entry: EntitySearchEntry): boolean
  disabled: ComputedRef<boolean>
  filteredResults: ComputedRef<EntitySearchEntry[]>
  interactionMode: ComputedRef<InteractionMode>
  loadError: Ref<unknown>
  loading: Ref<boolean>
  placeholder: ComputedRef<string | undefined>
  query: Ref<string>
  results: Ref<EntitySearchEntry[]>
  selected: ComputedRef<EntitySearchEntry[]>
  setActiveSearchType(type: EntitySearchType): void
  addItem(entry: EntitySearchEntry): void
  removeItem(entry: EntitySearchEntry): void
}

/** Loads what can be found, narrows it by a query and keeps what was chosen. */
export const useEntitySearch: (options?: EntitySearchOptions) => EntitySearchContext = unbuilt

export const ENTITY_SEARCH_CONTEXT_KEY: InjectionKey<EntitySearchContext> = Symbol('ENTITY_SEARCH_CONTEXT_KEY')
export function provideEntitySearchContext(options: EntitySearchOptions) {
  const context = useEntitySearch(options)
  provide(ENTITY_SEARCH_CONTEXT_KEY, context)
  return context
}
/** Outside a search it begins one. */
export const injectEntitySearchContext = () => inject(ENTITY_SEARCH_CONTEXT_KEY, () => useEntitySearch(), true)
