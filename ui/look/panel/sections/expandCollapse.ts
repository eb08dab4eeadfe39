import { ref } from 'vue'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'

/** Whether a section shows its content. */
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
