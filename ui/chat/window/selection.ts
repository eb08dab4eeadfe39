import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { useKeys } from '#ui/kit/base/useKeys.ts'

/** Returns the selected range of the page; null if it's in an editor. */
export function selectedRange(): Range | null {
  const selection = getSelection()
  if (!selection?.rangeCount) return null
  const range = selection.getRangeAt(0)
  const { commonAncestorContainer: around } = range
  const isEdited = (around instanceof Element ? around : around.parentElement)?.closest('[contenteditable=true]')
  return isEdited ? null : range
}

export type SelectedParts = ReturnType<typeof useSelectedParts>

/** Notifies the parts of a chat whether any of their content is selected. */
export function useSelectedParts() {
  const parts = new Map<Element, (isSelected: boolean) => void>()
  let isAnySelected = false
  function update() {
    const range = selectedRange()
    // Typing in an editor also fires this event. Ignore it if nothing is or was selected.
    if (!range && !isAnySelected) return
    isAnySelected = range !== null
    for (const [element, setSelected] of parts) setSelected(range?.intersectsNode(element) ?? false)
  }
  // Also on `keydown`, since `selectionchange` is delayed: a quick copy would precede it, and miss parts that aren't
  // rendered.
  useEventListener(document, ['selectionchange', 'keydown'], update)
  return {
    /** Updates the parts at once, for selections made by code. */
    update,
    /** Returns a function that stops observing. */
    observe(element: Element, setSelected: (isSelected: boolean) => void) {
      parts.set(element, setSelected)
      if (isAnySelected) setSelected(selectedRange()?.intersectsNode(element) ?? false)
      return () => void parts.delete(element)
    },
  }
}

/**
 * Selects all shown messages on Ctrl+A or Cmd+A. The browser would select nothing, since the composer is the page's
 * last text.
 */
export function useSelectAll(scrollWindow: Readonly<Ref<HTMLElement | null>>, onSelected: () => void) {
  function selectAll() {
    const days = [...(scrollWindow.value?.querySelectorAll('.messages-by-date') ?? [])]
    if (!days.length) return
    // The range starts and ends outside the days, since days that aren't rendered yet are rendered when selected.
    const range = new Range()
    range.setStartBefore(days[0]!)
    range.setEndAfter(days.at(-1)!)
    getSelection()!.removeAllRanges()
    getSelection()!.addRange(range)
    onSelected()
  }
  useKeys({ 'Mod+a': selectAll })
}
