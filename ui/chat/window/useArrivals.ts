import { watch } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { useChatStore } from '#client/stores/chat.ts'
import type { useNewestEnd } from './scrolling.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/**
 * What comes while the user reads further up leaves all that is shown, and a button tells of it. Whoever edits a message
 * keeps it, too, however far up it moves.
 */
export function useArrivals(
  { loaded, windowSize }: MessageWindow,
  { showScrollToButton, showNewMessageButton }: ReturnType<typeof useNewestEnd>,
) {
  const [accounts, chat] = [useAccountStore(), useChatStore()]
  watch(loaded, (now, before) => {
    const isReadingAbove = showScrollToButton.value
    if (!before.length || now.length <= before.length || !(isReadingAbove || chat.editingMessage !== null)) return
    const [lowest, newest] = [before[0]!, now.at(-1)!]
    // Missed messages need room as well; older ones have it already.
    windowSize.value += now.length - now.findIndex(({ id }) => id === lowest.id) - before.length
    const isNews = isReadingAbove && newest.id !== before.at(-1)!.id
    if (isNews && newest.accountId !== accounts.activeAccount?.id) showNewMessageButton.value = true
  })
}
