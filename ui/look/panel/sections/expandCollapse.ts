import { ref } from 'vue'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'

/** Provides the expanded state of a section. */
export const { provideContext: provideExpandCollapseContext } = createInjectionContext(
  'ExpandCollapse',
  ({ initial = true }: { initial?: boolean }) => {
    const expanded = ref(initial)
    const setExpanded = (value: boolean) => {
      expanded.value = value
    }
    return { expanded, setExpanded, toggleExpanded: () => setExpanded(!expanded.value) }
  },
)
