import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'
import {
  APP_LAYER_ID,
  CONTEXT_MENU_LAYER_ID,
  DIALOG_LAYER_ID,
  OVERLAY_LAYER_ID,
  TOOLTIP_LAYER_ID,
} from '#ui/kit/base/layers.ts'

const layers = [DIALOG_LAYER_ID, OVERLAY_LAYER_ID, CONTEXT_MENU_LAYER_ID, TOOLTIP_LAYER_ID].map(id => `#${id}`).join()
const FLOATING = `:is(${layers}) :is([role=dialog], [role=menu], [role=listbox])`
const FRAME = `#${APP_LAYER_ID}`
const PHONE_TOOLBAR = '.phone-de-inline-menu'

/** Ends composing on Escape, and on a press elsewhere in the frame. Pickers and dialogs don't count as elsewhere. */
export function useComposerDismissal(
  composer: Readonly<Ref<HTMLElement | null>>,
  { isComposing = ref(true), onCancelled }: { isComposing?: Readonly<Ref<boolean>>; onCancelled(): void },
) {
  const target = () => (isComposing.value ? window : null)

  function press({ target: pressed }: MouseEvent) {
    if (!(pressed instanceof Element) || composer.value?.contains(pressed)) return
    if (pressed.closest(FRAME) && !pressed.closest(PHONE_TOOLBAR)) onCancelled()
  }
  /** Asked before anybody else hears of the key, which closes what floats above the page. */
  function key(event: KeyboardEvent) {
    if (event.key === 'Escape' && !document.querySelector(FLOATING)) onCancelled()
  }
  useEventListener(target, 'mousedown', press)
  useEventListener(target, 'keydown', key, { capture: true })
}
