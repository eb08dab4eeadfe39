import { ref, useId } from 'vue'
import { provideFieldRow } from '#ui/kit/forms/fieldContext.ts'

/** Names the inputs of a field by its label. Gives what the label needs for it. */
export function useFieldLabel() {
  const id = useId()
  const labelId = `${id}-label`
  const inputId = `${id}-input`
  const hasInput = ref(false)
  provideFieldRow({ labelId, inputId, hasInput, describedBy: () => undefined, isInvalid: () => false })
  return () => ({ id: labelId, for: hasInput.value ? inputId : undefined })
}
