import { watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { PASS_ON, useKeys } from '#ui/kit/base/useKeys.ts'

const LETTERS = 'abcdefghijklmnopqrstuvwxyz'
/** What a message begins with. */
const STARTING_KEYS = [...LETTERS, ...LETTERS.toUpperCase(), ...'0123456789_@/#>-']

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
  function start({ key }: KeyboardEvent) {
    chat.composingMessage = true
    // The composer may have the focus before the browser writes the letter itself.
    if (isKeeping) chat.messageBuffer += key
    else return PASS_ON
  }
  /** Whoever has begun may write anything. */
  const goOn = (event: KeyboardEvent) => (chat.messageBuffer ? start(event) : PASS_ON)
  useKeys(
    { ...Object.fromEntries(STARTING_KEYS.map(key => [key, start])), Character: goOn },
    { when: () => layout.isHoverable && chat.editingMessage === null },
  )
}
