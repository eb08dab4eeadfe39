import { useEventListener, useThrottleFn } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import { MESSAGE_WINDOW_SIZE } from '#client/model/chat/context.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { logError } from '#client/util/errors.ts'
import { visibleMessageIds } from './scrollAnchoring.ts'

/** Minimum time between two checks of the visible messages, in milliseconds. */
const CHECK_INTERVAL = 200

/**
 * Reloads older messages after an outage, since edits, deletions and reactions were missed. They are reloaded when they
 * scroll into view, with some around them. The newest messages are reloaded by `reloadChats`.
 */
export function useReloadAfterOutage(
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  loadedIds: Readonly<Ref<readonly number[]>>,
  handler: Readonly<Ref<ChatHandler>>,
) {
  const chat = useChatStore()
  const stale = new Set<number>()

  async function reloadVisible() {
    if (!stale.size || !scrollWindow.value) return
    const visible = visibleMessageIds(scrollWindow.value)
    const [first, last] = [visible[0], visible.at(-1)].map(id => loadedIds.value.indexOf(id ?? -1))
    const near = loadedIds.value.slice(Math.max(0, first! - MESSAGE_WINDOW_SIZE), last! + MESSAGE_WINDOW_SIZE)
    const ids = near.filter(id => stale.delete(id))
    if (!ids.length) return
    try {
      await handler.value.reloadMessages(ids)
    } catch (error) {
      logError(error)
      for (const id of ids) stale.add(id)
    }
  }
  watch(
    () => chat.outages,
    () => {
      for (const id of loadedIds.value.slice(0, -MESSAGE_WINDOW_SIZE)) stale.add(id)
      void reloadVisible()
    },
    { flush: 'post' },
  )
  useEventListener(scrollWindow, 'scroll', useThrottleFn(reloadVisible, CHECK_INTERVAL, true), { passive: true })
}
