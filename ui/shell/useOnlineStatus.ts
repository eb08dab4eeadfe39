import { useOnline } from '@vueuse/core'
import { type InjectionKey, provide, type Ref } from 'vue'

export const IS_ONLINE: InjectionKey<Readonly<Ref<boolean>>> = Symbol('online')

/** Whether this machine has a network; everything inside the component can ask for it. */
export function useOnlineStatus() {
  const online = useOnline()
  provide(IS_ONLINE, online)
  return online
}
