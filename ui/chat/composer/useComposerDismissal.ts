import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'
import { APP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { PASS_ON, useKeys } from '#ui/kit/base/useKeys.ts'

const FRAME = `#${APP_LAYER_ID}`
const PHONE_TOOLBAR = '.phone-de-inline-menu'

interface Dismissal {
  isComposing?: Readonly<Ref<boolean>>
  onCancelled(): void
  /** Where Escape means something else than a press elsewhere. */
  onEscape?(): void
}

/** Ends composing on Escape, and on a press elsewhere in the frame. Pickers and dialogs don't count as elsewhere. */
export function useComposerDismissal(
  composer: Readonly<Ref<HTMLElement | null>>,
  { isComposing = ref(true), onCancelled, onEscape = onCancelled }: Dismissal,
) {
  function press({ target: pressed }: MouseEvent) {
    if (!(pressed instanceof Element) || composer.value?.contains(pressed)) return
    if (pressed.closest(FRAME) && !pressed.closest(PHONE_TOOLBAR)) onCancelled()
  }
  /** A composer that stays in view is told of every Escape, and has no claim to it. */
  function tellOwner() {
    onEscape()
    return PASS_ON
  }
  useEventListener(() => (isComposing.value ? window : null), 'mousedown', press)
  useKeys({ Escape: tellOwner }, { when: isComposing, anywhere: true })
}
