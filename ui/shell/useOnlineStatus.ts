import { useOnline } from '@vueuse/core'
import { computed, type InjectionKey, provide, type Ref } from 'vue'
import { isServerHere } from '#client/session/socket.ts'

export const IS_ONLINE: InjectionKey<Readonly<Ref<boolean>>> = Symbol('online')

/** Whether there is the network that the way to the server takes; everything inside the component can ask for it. */
export function useOnlineStatus() {
  const hasNetwork = useOnline()
  const online = computed(() => hasNetwork.value || isServerHere())
  provide(IS_ONLINE, online)
  return online
}
