import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'
import { APP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { PASS_ON, useKeys } from '#ui/kit/base/useKeys.ts'

const FRAME = `#${APP_LAYER_ID}`
const PHONE_TOOLBAR = '.phone-de-inline-menu'

interface Dismissal {
  isComposing?: Readonly<Ref<boolean>>
  onCancelled(): void
  /** Called in place of `onCancelled` where Escape means something else than a press elsewhere. */
  onEscape?(): void
}

/** Ends composing on Escape, and on a press elsewhere in the frame. Pickers and dialogs don't count as elsewhere. */
export function useComposerDismissal(
  composer: Readonly<Ref<HTMLElement | null>>,
  { isComposing = ref(true), onCancelled, onEscape = onCancelled }: Dismissal,
) {
  const isElsewhere = (pressed: EventTarget | null) =>
    pressed instanceof Element &&
    !composer.value?.contains(pressed) &&
    pressed.closest(FRAME) !== null &&
    !pressed.closest(PHONE_TOOLBAR)
  let wasPressedElsewhere = false
  function press({ target }: MouseEvent) {
    wasPressedElsewhere = isElsewhere(target)
  }
  /** Not before the button is up: what is pressed would move away as the composer goes, and miss its click. */
  function release() {
    if (wasPressedElsewhere) onCancelled()
    wasPressedElsewhere = false
  }
  /** Tells a composer that stays in view of every Escape, and leaves the key to others as well. */
  function tellOwner() {
    onEscape()
    return PASS_ON
  }
  const target = () => (isComposing.value ? window : null)
  useEventListener(target, 'mousedown', press)
  useEventListener(target, 'click', release, { capture: true })
  useKeys({ Escape: tellOwner }, { when: isComposing, anywhere: true })
}
