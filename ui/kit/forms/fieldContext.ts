import { type Attrs, onScopeDispose, type Ref, useAttrs } from 'vue'
import { createInjectionContext } from '../base/injectionContext.ts'

interface FieldRow {
  labelId: string
  inputId: string
  /** The label belongs to the first input of the row. */
  hasInput: Ref<boolean>
  /** The elements that explain the input: its hint and its error. */
  describedBy: () => string | undefined
  isInvalid: () => boolean
}

/** The labelled row in which an input stands. */
export const { provideContext: provideFieldRow, maybeInjectContext: maybeInjectFieldRow } = createInjectionContext(
  'Field',
  (row: FieldRow) => row,
)

/** What ties an input, or a group of them, to its row. A label of the input's own goes before the row's. */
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
      // Takes away what an input calls itself when it stands alone.
      'aria-label': label,
      'aria-describedby': row.describedBy(),
      'aria-invalid': isRefused || row.isInvalid() || undefined,
    }
  }
}

/**
 * An input inside a frame: the frame takes the owner's class and style, the input everything else. A press on the frame
 * leads to the input.
 */
export function useFramedAttributes(focus: () => void) {
  function lead(event: MouseEvent) {
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    focus()
  }
  const attrs = useAttrs()
  const rowAttributes = useRowAttributes()
  return {
    frameAttributes: () => ({ class: attrs.class, style: attrs.style, onMousedown: lead, onClick: lead }) as Attrs,
    inputAttributes(isRefused = false) {
      const { class: _class, style: _style, ...own } = attrs
      return { ...rowAttributes(own, isRefused), ...own }
    },
  }
}
