import { type ComputedRef, computed, type MaybeRefOrGetter, toValue } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { ChatMessageBase } from '#client/model/chat/message.ts'
import { useAccountStore } from '#client/stores/account.ts'

/** Returns the active profile's permissions for a message. Users who may edit a message may also delete it. */
export function useMessagePermissions(
  handler: MaybeRefOrGetter<ChatHandler | null>,
  message: MaybeRefOrGetter<ChatMessageBase>,
): Record<'isMe' | 'canEditMessages' | 'canDeleteMessages', ComputedRef<boolean>> {
  const accountStore = useAccountStore()
  const isMe = computed(() => toValue(message).accountId === accountStore.activeProfile?.id)
  const canEditMessages = computed(() => isMe.value || Boolean(toValue(handler)?.canEditMessages))
  return { isMe, canEditMessages, canDeleteMessages: canEditMessages }
}
