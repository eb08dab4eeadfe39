import { computed, type Ref, ref } from 'vue'
import type { ChatMessageBase } from '#client/model/chat/message.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { isSameDay } from '#client/util/dates.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { bundleMessages, composerRun, type MessagesByDate, reuseRuns, withComposer } from './bundleMessages.ts'

/**
 * Groups the messages of a chat into days. `bundledMessages` includes the composer and starts with the newest day;
 * `days` and `composer` are separate, for rendering.
 */
export function useBundledMessages(messages: Readonly<Ref<readonly ChatMessageBase[]>>) {
  const [accountStore, chat, layout] = [useAccountStore(), useChatStore(), useAppLayoutStore()]
  const today = ref(new Date())
  useBusEvent('REFRESH_TIME_STAMPS', () => {
    const now = new Date()
    if (!isSameDay(now, today.value)) today.value = now
  })
  /** In narrow windows, the composer isn't part of the list. */
  const writer = computed(() => (layout.isMobile ? null : (accountStore.activeProfile?.id ?? null)))
  const days = computed<MessagesByDate[]>(before => {
    const bundled = bundleMessages({ messages: messages.value, writer: writer.value, now: today.value })
    return reuseRuns(bundled, before, chat.editingMessage)
  })
  const composing = computed(() => chat.composingMessage || chat.editingMessage === null)
  const composer = computed(() =>
    writer.value === null ? null : composerRun(days.value, writer.value, composing.value),
  )
  const bundledMessages = computed(() => withComposer(days.value, composer.value, today.value).reverse())
  return { bundledMessages, composer, days }
}
