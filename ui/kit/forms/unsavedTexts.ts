import { onScopeDispose } from 'vue'

const fields = new Set<() => boolean>()

/** Whether a text stands in some field that would go with the page. */
export const hasUnsavedText = () => [...fields].some(isUnsaved => isUnsaved())

/** Makes a field count for `hasUnsavedText` for as long as the field is there. */
export function watchUnsavedText(isUnsaved: () => boolean) {
  fields.add(isUnsaved)
  onScopeDispose(() => fields.delete(isUnsaved))
}

/** Makes a text that was handed over count until the server has answered, also when its field is gone by then. */
export function countUntilAnswered<T>(answer: Promise<T>) {
  const isUnsaved = () => true
  fields.add(isUnsaved)
  return answer.finally(() => fields.delete(isUnsaved))
}
