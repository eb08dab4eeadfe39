import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'
import { APP_LAYER_ID } from '#ui/kit/base/layers.ts'
import { PASS_ON, useKeys } from '#ui/kit/base/useKeys.ts'

const APP_SELECTOR = `#${APP_LAYER_ID}`
const PHONE_TOOLBAR_SELECTOR = '.phone-de-inline-menu'

interface Dismissal {
  isComposing?: Readonly<Ref<boolean>>
  onCancelled(): void
  /** Called on Escape instead of `onCancelled`. */
  onEscape?(): void
}

/**
 * Ends composing on Escape, and on a click on the page outside the composer. Clicks in pickers and dialogs don't count.
 */
export function useComposerDismissal(
  composer: Readonly<Ref<HTMLElement | null>>,
  { isComposing = ref(true), onCancelled, onEscape = onCancelled }: Dismissal,
) {
  const isElsewhere = (pressed: EventTarget | null) =>
    pressed instanceof Element &&
    !composer.value?.contains(pressed) &&
    pressed.closest(APP_SELECTOR) !== null &&
    !pressed.closest(PHONE_TOOLBAR_SELECTOR)
  let wasPressedElsewhere = false
  function press({ target }: MouseEvent) {
    wasPressedElsewhere = isElsewhere(target)
  }
  /**
   * Waits for the click: closing the composer on mousedown would move the pressed element, which would miss its click.
   */
  function release() {
    if (wasPressedElsewhere) onCancelled()
    wasPressedElsewhere = false
  }
  /** Calls `onEscape`, and leaves the key to other components as well. */
  function handleEscape() {
    onEscape()
    return PASS_ON
  }
  const target = () => (isComposing.value ? window : null)
  useEventListener(target, 'mousedown', press)
  useEventListener(target, 'click', release, { capture: true })
  useKeys({ Escape: handleEscape }, { when: isComposing, anywhere: true })
}
