import { type Ref, ref, watch } from 'vue'
import { useChatStore } from '#client/stores/chat.ts'

/** The setting, which can be turned off for the message that is being written. */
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
