import { computed, nextTick, type Ref, shallowRef, watch } from 'vue'
import { useAccentPalette } from '#ui/kit/accent/accent.ts'
import { readableWith } from '#ui/kit/accent/derive.ts'
import { useThemeStore } from '#ui/kit/base/theme.ts'
import type { Theming } from '../scene/view.ts'

/** Canvases know no style properties, so the colour of marks is read from the page whenever its palette changes. */
export function useTheming(container: Readonly<Ref<HTMLElement | null>>) {
  const theme = useThemeStore()
  const { palette } = useAccentPalette()
  const readMark = () => getComputedStyle(container.value ?? document.body).getPropertyValue('--ui-mark')
  const mark = shallowRef(readMark())
  watch([palette, container], async () => {
    // The page has its new colours once all that follows from them is done.
    await nextTick()
    mark.value = readMark()
  })
  return computed<Theming>(() => ({
    // The fields on a look are white in both themes.
    accentColor: readableWith(mark.value, ['white'], 'readable'),
    darkMode: theme.darkMode,
  }))
}
