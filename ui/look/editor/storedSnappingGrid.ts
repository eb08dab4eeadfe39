import { type Ref, ref, watch } from 'vue'
import { pageStorage } from '#client/util/stored.ts'
import { SnappingGrid } from '../values/snappingGrid.ts'

const KEY = '_mir-snapping-grid'

function read() {
  try {
    return SnappingGrid.fromJSON(pageStorage.get(KEY) ?? '{}')
  } catch {
    return new SnappingGrid()
  }
}

/** The grid settings, the one thing of the editor that stays on the machine. */
export function useStoredSnappingGrid(): Ref<SnappingGrid> {
  const grid = ref(read())
  watch(grid, changed => pageStorage.set(KEY, changed.toJSON()), { deep: true })
  return grid
}
