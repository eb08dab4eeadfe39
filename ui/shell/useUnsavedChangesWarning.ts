import { useEventListener } from '@vueuse/core'
import { useAssetStore } from '#client/stores/asset.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { hasUnsavedText } from '#ui/kit/forms/unsavedTexts.ts'

/** Time without input after which the user no longer counts as typing, in milliseconds. */
const TYPING_REST = 10_000

/**
 * Makes the browser ask for confirmation before the page closes if data would be lost. Drafts of messages don't count,
 * since they are stored. The shell sends the same event before it restarts for an update. The restart also waits while
 * the user is typing, since the next words would be lost.
 */
export function useUnsavedChangesWarning() {
  const { pendingMessages } = useChatStore()
  const assets = useAssetStore()
  let lastInput = -Infinity
  useEventListener(window, 'input', () => (lastInput = performance.now()), { capture: true })
  useEventListener(window, 'beforeunload', event => {
    // A message that couldn't be sent is restored in the next window if it is on disk.
    const isSending = [...pendingMessages.toIterableValues()].some(({ failure, isOnDisk }) => !failure || !isOnDisk)
    const isTyping = !event.isTrusted && performance.now() - lastInput < TYPING_REST
    if (isSending || assets.uploading > 0 || isTyping || hasUnsavedText()) event.preventDefault()
  })
}
