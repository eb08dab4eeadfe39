import mitt from 'mitt'
import { onScopeDispose } from 'vue'
import type * as P from '#protocol'

interface BusEvents extends Record<string | symbol, unknown> {
  KEYBOARD_DID_HIDE: undefined
  KEYBOARD_DID_SHOW: { keyboardHeight: number }
  KEYBOARD_WILL_HIDE: undefined
  KEYBOARD_WILL_SHOW: { keyboardHeight: number }
  /** A message composer has received the focus, so keystrokes no longer need to be buffered. */
  MESSAGE_COMPOSER_READY: undefined
  /** Returns the text of an unsent message to the composer for editing. */
  MESSAGE_COMPOSER_TAKE_BACK: P.Display.Element
  MESSAGE_COMPOSER_TRIGGER_EMOJIS: undefined
  MESSAGE_COMPOSER_TRIGGER_GIFS: undefined
  MESSAGE_COMPOSER_TRIGGER_IMAGES: undefined
  NAVIGATING_BACKWARD: undefined
  NAVIGATING_FORWARD: undefined
  NAVIGATING_NONE: undefined
  /** Whether the user is touching the page. */
  PAGE_TOUCH: boolean
  /** Updates relative times, once a minute and when the visibility of the page changes. */
  REFRESH_TIME_STAMPS: undefined
  SHOW_CONTEXT_SWITCHER: undefined
  STATUS_BANNER_MOUNTED: undefined
}

/** Event bus for parts of the page that don't know each other. */
export const eventBus = mitt<BusEvents>()

/** Listens to an event until the component is unmounted. */
export function useBusEvent<E extends keyof BusEvents & string>(event: E, listener: (payload: BusEvents[E]) => void) {
  eventBus.on(event, listener)
  onScopeDispose(() => eventBus.off(event, listener))
}
