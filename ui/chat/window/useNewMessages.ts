import { watch } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import type { useNewestEnd } from './scrolling.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/**
 * Enlarges the window for new messages while the user reads older ones or `isMessageInUse` returns true, so that
 * everything shown stays. In the first case, a button announces the new messages.
 */
export function useNewMessages(
  { loaded, windowSize }: MessageWindow,
  { showScrollToButton, showNewMessageButton }: ReturnType<typeof useNewestEnd>,
  isMessageInUse: () => boolean,
) {
  const accounts = useAccountStore()
  watch(loaded, (now, before) => {
    const isReadingAbove = showScrollToButton.value
    if (!before.length || now.length <= before.length || !(isReadingAbove || isMessageInUse())) return
    const [lowest, newest] = [before[0]!, now.at(-1)!]
    // Count missed messages that were filled in, but not older ones, for which `loadMoreMessages` has enlarged the
    // window.
    windowSize.value += now.length - now.findIndex(({ id }) => id === lowest.id) - before.length
    const hasNewMessage = isReadingAbove && newest.id !== before.at(-1)!.id
    if (hasNewMessage && newest.accountId !== accounts.activeAccount?.id) showNewMessageButton.value = true
  })
}
