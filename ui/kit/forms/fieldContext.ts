import { type Attrs, useAttrs } from 'vue'
import { createInjectionContext } from '../base/injectionContext.ts'

interface FieldRow {
  labelId: string
  /** The elements that explain the input: its hint and its error. */
  describedBy: () => string | undefined
  isInvalid: () => boolean
}

/** The labelled row in which an input stands. */
export const { provideContext: provideFieldRow, maybeInjectContext: maybeInjectFieldRow } = createInjectionContext(
  'Field',
  (row: FieldRow) => row,
)

/** What ties an input to its row. A label of the input's own goes before the row's. */
export function useRowAttributes() {
  const row = maybeInjectFieldRow()
  return (own: Attrs = {}, isRefused = false): Attrs => ({
    'aria-labelledby': own['aria-label'] ? undefined : row?.labelId,
    'aria-describedby': row?.describedBy(),
    'aria-invalid': isRefused || row?.isInvalid() || undefined,
  })
}

/**
 * An input inside a frame: the frame takes the owner's class and style, the input everything else. A press on the frame
 * leads to the input.
 */
export function useFramedAttributes(focus: () => void) {
  function onMousedown(event: MouseEvent) {
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    focus()
  }
  const attrs = useAttrs()
  const rowAttributes = useRowAttributes()
  return {
    frameAttributes: () => ({ class: attrs.class, style: attrs.style, onMousedown }) as Attrs,
    inputAttributes(isRefused = false) {
      const { class: _class, style: _style, ...own } = attrs
      return { ...rowAttributes(own, isRefused), ...own }
    },
  }
}
