import type { ComputedRef } from 'vue'
import type { DockItem } from '#client/navigation/dockItem.ts'
import { unbuilt } from '../../unbuilt.ts'

export interface SortedDockItems {
  groups: DockItem[]
  favorites: DockItem[]
  plays: DockItem[]
  profiles: DockItem[]
}
export const useDockedItems: () => {
  dockedItems: ComputedRef<DockItem[]>
  sortedDockedItems: ComputedRef<SortedDockItems>
} = unbuilt
/** Groups as they stand in the account's lists, one list after the other. */
export const useGroupOrder: () => {
  groupsOrder: ComputedRef<number[]>
  /** Sorts in place. */
  sortByGroupOrder<T>(items: T[], groupIdOf: (item: T) => number): T[]
} = unbuilt
