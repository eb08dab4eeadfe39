import { type Ref, ref } from 'vue'

interface Options {
  el: Readonly<Ref<HTMLElement | null>>
  emit: { (event: 'focused'): void; (event: 'blurred'): void }
}

/** Tracks whether a field has the focus, and emits each change. */
export function useFocusState({ el, emit }: Options) {
  const isFocused = ref(false)
  return {
    isFocused,
    focus: () => el.value?.focus(),
    blur: () => el.value?.blur(),
    onFocus() {
      isFocused.value = true
      emit('focused')
    },
    onBlur() {
      isFocused.value = false
      emit('blurred')
    },
  }
}
