import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { useKeys } from '#ui/kit/base/useKeys.ts'

/** What is selected to be read or copied; null while the caret is in an editor. */
export function selectedRange(): Range | null {
  const selection = getSelection()
  if (!selection?.rangeCount) return null
  const range = selection.getRangeAt(0)
  const { commonAncestorContainer: around } = range
  const isEdited = (around instanceof Element ? around : around.parentElement)?.closest('[contenteditable=true]')
  return isEdited ? null : range
}

export type SelectedParts = ReturnType<typeof useSelectedParts>

/** Tells the parts of a chat whether something of them is selected. */
export function useSelectedParts() {
  const parts = new Map<Element, (isSelected: boolean) => void>()
  let isAnySelected = false
  function follow() {
    const range = selectedRange()
    // Each letter in an editor moves its caret.
    if (!range && !isAnySelected) return
    isAnySelected = range !== null
    for (const [element, setSelected] of parts) setSelected(range?.intersectsNode(element) ?? false)
  }
  // The browser tells of a selection a moment later: a quick "Copy" would come first, and find what is far away not drawn.
  useEventListener(document, ['selectionchange', 'keydown'], follow)
  return {
    /** For whoever selects by code and can't wait. */
    follow,
    /** Returns what ends it. */
    observe(element: Element, setSelected: (isSelected: boolean) => void) {
      parts.set(element, setSelected)
      if (isAnySelected) setSelected(selectedRange()?.intersectsNode(element) ?? false)
      return () => void parts.delete(element)
    },
  }
}

/** Selects all messages that are shown. The browser would select nothing, since the composer is the page's last text. */
export function useSelectAll(scrollWindow: Readonly<Ref<HTMLElement | null>>, onSelected: () => void) {
  function selectAll() {
    const days = [...(scrollWindow.value?.querySelectorAll('.messages-by-date') ?? [])]
    if (!days.length) return
    // The selection's ends are beside the days: what is far away is drawn anew as it is selected.
    const range = new Range()
    range.setStartBefore(days[0]!)
    range.setEndAfter(days.at(-1)!)
    getSelection()!.removeAllRanges()
    getSelection()!.addRange(range)
    onSelected()
  }
  useKeys({ 'Mod+a': selectAll })
}
