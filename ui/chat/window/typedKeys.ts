import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { DIALOG_LAYER_ID } from '#ui/kit/base/layers.ts'

type Press = Pick<KeyboardEvent, 'key' | 'altKey' | 'ctrlKey' | 'metaKey' | 'target' | 'defaultPrevented'>

const STARTING_KEY = /^[A-Za-z0-9_@/#>-]$/
/** What takes letters itself, if only to find one of its entries. */
const FIELDS = [
  'input:not([type=checkbox], [type=radio], [type=button], [type=submit])',
  'textarea',
  'select',
  '[contenteditable]:not([contenteditable=false])',
  ...['textbox', 'combobox', 'listbox', 'menu', 'dialog', 'alertdialog'].map(role => `[role=${role}]`),
].join()

/** Whether a key starts a message. Not while another field has the focus, or a dialog is open. */
export function startsMessage({ key, altKey, ctrlKey, metaKey, target, defaultPrevented }: Press): boolean {
  if (defaultPrevented || altKey || ctrlKey || metaKey || !STARTING_KEY.test(key)) return false
  if (target instanceof Element && target.closest(FIELDS)) return false
  return !document.querySelector(`#${DIALOG_LAYER_ID} [role$=dialog]`)
}

/** Keeps what is typed before the composer has the focus. */
export function useTypedKeys() {
  const [chat, layout] = [useChatStore(), useAppLayoutStore()]
  /** Until a composer says that it takes the keys itself. */
  let isKeeping = true
  useBusEvent('MESSAGE_COMPOSER_READY', () => {
    isKeeping = false
  })
  watch(
    () => chat.composingMessage,
    isComposing => {
      if (!isComposing) isKeeping = true
    },
  )
  useEventListener(window, 'keydown', event => {
    if (!layout.isHoverable || chat.editingMessage !== null || !startsMessage(event)) return
    chat.composingMessage = true
    if (!isKeeping) return
    chat.messageBuffer += event.key
    // The composer may have the focus before the browser writes the letter itself.
    event.preventDefault()
  })
}
