import { nextTick, onMounted, type Ref } from 'vue'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'

/** Puts the cursor into the first field of a form; on narrow screens that would bring up the soft keyboard. */
export function focusAtOpening(field: Readonly<Ref<{ focus(): void } | null>>) {
  const layout = useAppLayoutStore()
  onMounted(async () => {
    await nextTick()
    if (!layout.isMobile) field.value?.focus()
  })
}
