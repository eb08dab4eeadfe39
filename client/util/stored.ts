import { customRef } from 'vue'

const memory = new Map<string, string>()
/** Uses `localStorage`, or memory if that is unavailable. */
export const pageStorage = {
  get: (key: string) => globalThis.localStorage?.getItem(key) ?? memory.get(key) ?? null,
  set(key: string, text: string) {
    if (globalThis.localStorage) globalThis.localStorage.setItem(key, text)
    else memory.set(key, text)
  },
  remove(key: string) {
    globalThis.localStorage?.removeItem(key)
    memory.delete(key)
  },
}

/** Returns a reactive value that is stored across page loads. */
export function useStoredValue<T extends string | boolean>(key: string, initial: T) {
  type Value = T extends boolean ? boolean : string
  const text = pageStorage.get(key)
  let value = (text === null ? initial : typeof initial === 'boolean' ? text === 'true' : text) as Value
  return customRef<Value>((track, trigger) => ({
    get() {
      track()
      return value
    },
    set(changed) {
      value = changed
      pageStorage.set(key, String(changed))
      trigger()
    },
  }))
}
