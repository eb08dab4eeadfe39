import { type InjectionKey, onScopeDispose, provide, type Ref, ref } from 'vue'

export const IS_ONLINE: InjectionKey<Readonly<Ref<boolean>>> = Symbol('online')

/** Whether this machine has a network; everything inside the component can ask for it. */
export function useOnlineStatus() {
  const online = ref(navigator.onLine)
  const listening = new AbortController()
  for (const event of ['online', 'offline'])
    window.addEventListener(
      event,
      () => {
        online.value = event === 'online'
      },
      { signal: listening.signal },
    )
  onScopeDispose(() => listening.abort())
  provide(IS_ONLINE, online)
  return online
}
