import { nextTick, onMounted, type Ref } from 'vue'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'

/**
 * Focuses the first field of a form when it opens, except on narrow screens, where that would open the soft keyboard.
 */
export function focusOnMount(field: Readonly<Ref<{ focus(): void } | null>>) {
  const layout = useAppLayoutStore()
  onMounted(async () => {
    await nextTick()
    if (!layout.isMobile) field.value?.focus()
  })
}
