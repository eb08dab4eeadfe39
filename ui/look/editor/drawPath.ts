import { shallowRef } from 'vue'

/** The shape that the Draw tool is making. */
export function useDrawPath() {
  const previewPath = shallowRef<Path2D | null>(null)
  return {
    previewPath,
    reset() {
      previewPath.value = null
    },
  }
}
