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

/** Returns the grid settings, which are the only state of the editor that is stored on the device. */
export function useStoredSnappingGrid(): Ref<SnappingGrid> {
  const grid = ref(read())
  watch(grid, changed => pageStorage.set(KEY, changed.toJSON()), { deep: true })
  return grid
}
