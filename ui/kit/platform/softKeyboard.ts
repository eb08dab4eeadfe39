import { type InjectionKey, inject, provide, ref } from 'vue'
import { useBusEvent } from '../base/eventBus.ts'

type SoftKeyboardContext = ReturnType<typeof useSoftKeyboardContext>
export const SOFT_KEYBOARD_CONTEXT_KEY: InjectionKey<SoftKeyboardContext> = Symbol('soft keyboard')

/** Tracks whether the on-screen keyboard is visible, and its height in pixels, which is 0 while it is hidden. */
export function useSoftKeyboardContext() {
  const keyboardIsVisible = ref(false)
  const keyboardSize = ref(0)
  function follow(size: number, visible: boolean) {
    keyboardIsVisible.value = visible
    keyboardSize.value = size
  }
  for (const event of ['KEYBOARD_WILL_SHOW', 'KEYBOARD_DID_SHOW'] as const)
    useBusEvent(event, ({ keyboardHeight }) => follow(keyboardHeight, true))
  for (const event of ['KEYBOARD_WILL_HIDE', 'KEYBOARD_DID_HIDE'] as const) useBusEvent(event, () => follow(0, false))
  return { keyboardIsVisible, keyboardSize }
}
export function provideSoftKeyboardContext() {
  const context = useSoftKeyboardContext()
  provide(SOFT_KEYBOARD_CONTEXT_KEY, context)
  return context
}
export const injectSoftKeyboardContext = () => inject(SOFT_KEYBOARD_CONTEXT_KEY, null)
