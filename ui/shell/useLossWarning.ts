import { useEventListener } from '@vueuse/core'
import { useAssetStore } from '#client/stores/asset.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { hasUnsavedText } from '#ui/kit/forms/unsavedTexts.ts'

/** After so many ms without a letter, nobody types any more. */
const TYPING_REST = 10_000

/**
 * Has the browser ask before the page goes while something would be lost. Drafts of messages outlive the page.
 * The shell asks, too, before it restarts for an update: that waits as well while somebody types, whose next words
 * would go nowhere.
 */
export function useLossWarning() {
  const { pendingMessages } = useChatStore()
  const assets = useAssetStore()
  let lastInput = -Infinity
  useEventListener(window, 'input', () => (lastInput = performance.now()), { capture: true })
  useEventListener(window, 'beforeunload', event => {
    // A message that could not be sent is there again in the next window.
    const isSending = [...pendingMessages.toIterableValues()].some(({ failure, isOnDisk }) => !failure || !isOnDisk)
    const isTyping = !event.isTrusted && performance.now() - lastInput < TYPING_REST
    if (isSending || assets.uploading > 0 || isTyping || hasUnsavedText()) event.preventDefault()
  })
}
