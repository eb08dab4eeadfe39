import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { useChatStore } from '#client/stores/chat.ts'

/**
 * Provides whether a message is being edited, and a function to start or stop that. Only one message is edited at a
 * time.
 */
export function useMessageEditing(message: MaybeRefOrGetter<ChatMessageBase>) {
  const chatStore = useChatStore()
  const id = () => {
    const shown = toValue(message)
    return shown instanceof Message ? shown.id : null
  }
  const isEditing = computed(() => chatStore.editingMessage !== null && chatStore.editingMessage === id())
  function toggleEditing() {
    chatStore.editingMessage = isEditing.value ? null : id()
  }
  return { isEditing, toggleEditing }
}
