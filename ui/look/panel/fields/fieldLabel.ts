import { ref, useId } from 'vue'
import { provideFieldRow } from '#ui/kit/forms/fieldContext.ts'

/** Labels the inputs of a field. Returns a function that returns the attributes of the label. */
export function useFieldLabel() {
  const id = useId()
  const labelId = `${id}-label`
  const inputId = `${id}-input`
  const hasInput = ref(false)
  provideFieldRow({ labelId, inputId, hasInput, describedBy: () => undefined, isInvalid: () => false })
  return () => ({ id: labelId, for: hasInput.value ? inputId : undefined })
}
