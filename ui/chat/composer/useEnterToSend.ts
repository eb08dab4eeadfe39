import { type Ref, ref, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'

/** Provides the setting "Press Enter to send", which can be changed temporarily for the current message. */
export function useEnterToSend({ onToggleEnterToSend }: { onToggleEnterToSend?(enabled: boolean): void } = {}) {
  const chatStore = useChatStore()
  const enterToSend: Ref<boolean> = ref(chatStore.enterToSend)
  const resetEnterToSend = () => {
    enterToSend.value = chatStore.enterToSend
  }
  watch(() => chatStore.enterToSend, resetEnterToSend)
  function toggleEnterToSend() {
    enterToSend.value = !enterToSend.value
    onToggleEnterToSend?.(enterToSend.value)
  }
  return { enterToSend, resetEnterToSend, toggleEnterToSend }
}
