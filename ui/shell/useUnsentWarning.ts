import { useEventListener } from '@vueuse/core'
import { useChatStore } from '#client/stores/chat.ts'

/** Has the browser ask before the page goes while a message is not sent. The shell asks it, too, before it restarts. */
export function useUnsentWarning() {
  const { pendingMessages } = useChatStore()
  useEventListener(window, 'beforeunload', event => {
    if (!pendingMessages.toIterableValues().next().done) event.preventDefault()
  })
}
