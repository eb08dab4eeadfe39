import { nextTick, onBeforeUnmount, type Ref, ref, watch } from 'vue'
import type { TextFieldProps } from './textField.ts'
import { watchUnsavedText } from './unsavedTexts.ts'
import { useFocusState } from './useFocusState.ts'

interface Options {
  el: Readonly<Ref<HTMLInputElement | HTMLTextAreaElement | null>>
  props: TextFieldProps
  emit: {
    (event: 'focused'): void
    (event: 'blurred'): void
    (event: 'update:model-value', text: string): void
  }
  /** Cleans up the text when the field is blurred or confirmed. */
  tidy?: (text: string) => string
}

/** Manages the displayed text of a field, which may differ from its value while the user is typing. */
export function useTextField({ el, props, emit, tidy = text => text }: Options) {
  const { isFocused, focus, blur, onFocus, onBlur } = useFocusState({ el, emit })
  const draft = ref(props.modelValue ?? '')
  const isRefused = ref(false)
  let isWriting = false
  let isTouched = false
  let lastEmitted: string | undefined

  function emitText(text: string) {
    isRefused.value = props.validate !== undefined && !props.validate(text)
    if (isRefused.value) return
    lastEmitted = text
    emit('update:model-value', text)
  }
  function showValue() {
    draft.value = props.modelValue ?? ''
    isRefused.value = false
  }
  watchUnsavedText(() => !props.transient && draft.value !== '' && (isWriting || (props.unsaved ?? isTouched)))
  function retry() {
    if (props.unsaved && !props.readonly) emitText(tidy(draft.value))
  }
  // If the field is unmounted while the user is typing, it emits the text as on `change`.
  onBeforeUnmount(() => {
    if (isWriting && props.updateOn !== 'input') emitText(tidy(draft.value))
  })
  watch(
    () => props.modelValue,
    value => {
      if (!isFocused.value || (!isWriting && value !== lastEmitted)) showValue()
    },
  )

  return {
    draft,
    isFocused,
    isRefused,
    focus,
    blur,
    listeners: {
      focus: onFocus,
      input() {
        isWriting = isTouched = true
        draft.value = el.value!.value
        if (props.updateOn === 'input') emitText(draft.value)
      },
      change() {
        // The browser also sends this event when the field is removed while the user is typing.
        if (!el.value) return
        isWriting = false
        draft.value = el.value.value
        if (props.updateOn !== 'input') emitText(tidy(draft.value))
      },
      /** Emits an unsaved text again on Enter. A changed text is emitted by `change`. */
      confirm() {
        if (!isWriting) retry()
      },
      async blur() {
        isWriting = false
        retry()
        onBlur()
        await nextTick()
        if (isFocused.value || isRefused.value || props.modelValue === undefined) return
        showValue()
        // An email field hides surrounding blanks from scripts, but still shows them.
        if (el.value) el.value.value = draft.value
      },
    },
  }
}
