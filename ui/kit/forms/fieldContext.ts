import { type Attrs, onScopeDispose, type Ref, useAttrs } from 'vue'
import { createInjectionContext } from '../base/injectionContext.ts'

interface FieldRow {
  labelId: string
  inputId: string
  /** Whether the row has an input. The label belongs to the first one. */
  hasInput: Ref<boolean>
  /** Returns the IDs of the elements that describe the input: its error and its hint. */
  describedBy: () => string | undefined
  isInvalid: () => boolean
}

/** The labeled row that contains an input. */
export const { provideContext: provideFieldRow, maybeInjectContext: maybeInjectFieldRow } = createInjectionContext(
  'Field',
  (row: FieldRow) => row,
)

/** Returns the attributes that link an input or a group of inputs to its row. Its own label has priority. */
export function useRowAttributes({ isGroup = false } = {}) {
  const row = maybeInjectFieldRow()
  const isFirst = row !== null && !isGroup && !row.hasInput.value
  if (isFirst) {
    row.hasInput.value = true
    onScopeDispose(() => {
      row.hasInput.value = false
    })
  }
  return (own: Attrs = {}, isRefused = false): Attrs => {
    if (!row) return { 'aria-invalid': isRefused || undefined }
    const label = own['aria-label']
    return {
      ...(isFirst && !own.id ? { id: row.inputId } : { 'aria-labelledby': label ? undefined : row.labelId }),
      // Overrides the default label of an input, which is for use outside of a row.
      'aria-label': label,
      'aria-describedby': row.describedBy(),
      'aria-invalid': isRefused || row.isInvalid() || undefined,
    }
  }
}

/**
 * Divides the attributes of a framed input: the frame gets the class and the style, and the input all others. A press
 * on the frame focuses the input.
 */
export function useFramedAttributes(focus: () => void) {
  function focusInput(event: MouseEvent) {
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    focus()
  }
  const attrs = useAttrs()
  const rowAttributes = useRowAttributes()
  return {
    frameAttributes: () =>
      ({ class: attrs.class, style: attrs.style, onMousedown: focusInput, onClick: focusInput }) as Attrs,
    inputAttributes(isRefused = false) {
      const { class: _class, style: _style, ...own } = attrs
      return { ...rowAttributes(own, isRefused), ...own }
    },
  }
}
