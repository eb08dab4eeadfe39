import { onScopeDispose } from 'vue'

const fields = new Set<() => boolean>()

/** Whether any field has a text that would be lost with the page. */
export const hasUnsavedText = () => [...fields].some(isUnsaved => isUnsaved())

/** Includes a field in `hasUnsavedText` until it is unmounted. */
export function watchUnsavedText(isUnsaved: () => boolean) {
  fields.add(isUnsaved)
  onScopeDispose(() => fields.delete(isUnsaved))
}

/** Counts an emitted text as unsaved until the server has answered, even after its field was unmounted. */
export function markUnsavedUntil<T>(answer: Promise<T>) {
  const isUnsaved = () => true
  fields.add(isUnsaved)
  return answer.finally(() => fields.delete(isUnsaved))
}
