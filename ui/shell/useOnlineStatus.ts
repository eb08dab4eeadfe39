import { useOnline } from '@vueuse/core'
import { computed, type InjectionKey, provide, type Ref } from 'vue'
import { isServerLocal } from '#client/session/socket.ts'

export const IS_ONLINE: InjectionKey<Readonly<Ref<boolean>>> = Symbol('online')

/** Returns whether the network allows a connection to the server, and provides it to child components. */
export function useOnlineStatus() {
  const hasNetwork = useOnline()
  const online = computed(() => hasNetwork.value || isServerLocal())
  provide(IS_ONLINE, online)
  return online
}
