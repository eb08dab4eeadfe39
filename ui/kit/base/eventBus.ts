import mitt from 'mitt'
import { onScopeDispose } from 'vue'
import type * as P from '#protocol'

interface BusEvents extends Record<string | symbol, unknown> {
  KEYBOARD_DID_HIDE: undefined
  KEYBOARD_DID_SHOW: { keyboardHeight: number }
  KEYBOARD_WILL_HIDE: undefined
  KEYBOARD_WILL_SHOW: { keyboardHeight: number }
  /** A composer has the focus: what is typed no longer has to be kept for it. */
  MESSAGE_COMPOSER_READY: undefined
  /** A text goes back to where it was written, to be changed. */
  MESSAGE_COMPOSER_TAKE_BACK: P.Display.Element
  MESSAGE_COMPOSER_TRIGGER_EMOJIS: undefined
  MESSAGE_COMPOSER_TRIGGER_GIFS: undefined
  MESSAGE_COMPOSER_TRIGGER_IMAGES: undefined
  NAVIGATING_BACKWARD: undefined
  NAVIGATING_FORWARD: undefined
  NAVIGATING_NONE: undefined
  /** Whether a finger rests on the page. */
  PAGE_TOUCH: boolean
  /** Once a minute and when the page is seen again, while something on it tells how long ago it was. */
  REFRESH_TIME_STAMPS: undefined
  SHOW_CONTEXT_SWITCHER: undefined
  STATUS_BANNER_MOUNTED: undefined
}

/** For what happens between parts of the page that do not know each other. */
export const eventBus = mitt<BusEvents>()

/** Listens as long as the component lives. */
export function useBusEvent<E extends keyof BusEvents & string>(event: E, listener: (payload: BusEvents[E]) => void) {
  eventBus.on(event, listener)
  onScopeDispose(() => eventBus.off(event, listener))
}
