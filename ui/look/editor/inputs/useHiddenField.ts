import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'
import type { NumberInputState } from '../../values/inputState.ts'
import { type Caret, useLookEditorBusListener } from './lookEditorBus.ts'

type Field = HTMLInputElement | HTMLTextAreaElement
type Changes = Partial<Pick<NumberInputState, 'isFocused' | 'selectionStart' | 'selectionEnd' | 'selectionDirection'>>

/** Reports the focus and selection of a native text field, which are shown by its picture on the canvas. */
export function useHiddenField(
  element: Readonly<Ref<Field | null | undefined>>,
  click: 'NUMBER_INPUT_CLICK' | 'TEXT_INPUT_CLICK' | 'TEXT_AREA_CLICK',
  nodeId: string,
  emitChange: (changes: Changes) => void,
) {
  const isFocused = ref(false)
  function readSelection() {
    const { selectionStart, selectionEnd, selectionDirection } = element.value!
    return { selectionStart, selectionEnd, selectionDirection }
  }
  useEventListener(document, 'selectionchange', () => {
    if (isFocused.value && element.value === document.activeElement) emitChange(readSelection())
  })
  // Update the caret together with the text.
  useEventListener(element, 'input', () => emitChange(readSelection()))
  useEventListener(element, 'focus', () => {
    isFocused.value = true
    emitChange({ isFocused: true, ...readSelection() })
  })
  useEventListener(element, 'blur', () => {
    isFocused.value = false
    emitChange({ isFocused: false })
  })

  const focus = () => element.value?.focus({ preventScroll: true })
  const setSelection = (start: number, end: number) => element.value?.setSelectionRange(start, end)
  const setCursor = (index: number) => setSelection(index, index)
  function putCaret({ caretIndex, from }: Pick<Caret, 'caretIndex' | 'from'>) {
    const [start, end] = [Math.min(caretIndex, from), Math.max(caretIndex, from)]
    element.value?.setSelectionRange(start, end, caretIndex < from ? 'backward' : 'forward')
    // The `selectionchange` event follows later, and only if the index has changed. The same index can be on another
    // line.
    emitChange(readSelection())
  }
  useLookEditorBusListener(click, nodeId, caret => {
    focus()
    putCaret(caret)
  })
  return { blur: () => element.value?.blur(), focus, putCaret, readSelection, setCursor, setSelection }
}
