import { createSharedComposable, useEventListener } from '@vueuse/core'
import { computed, getCurrentInstance, type MaybeRefOrGetter, nextTick, toValue, watchPostEffect } from 'vue'
import { isLeaving, SURFACES } from './elements.ts'

/**
 * Registers keyboard shortcuts. All keys that aren't handled by a single element are registered here.
 *
 *     useKeys({ Escape: unselect, Delete: remove, 'Mod+1': chooseFirstTool })
 *     useKeys({ ArrowDown: next, Enter: choose, Escape: close }, { when: isOpen, anywhere: true })
 *
 * A key is handled in this order:
 * 1. **The focused element** receives the key first, and can consume it with `preventDefault`. From a text field, only
 *    Escape and Ctrl or Cmd with a digit reach the listeners registered here.
 * 2. **The listener that opened last** is next. It opens when its component is mounted, or when `when` becomes true. If
 *    several open together, the inner component comes first. The first handler ends the search and prevents the
 *    default, unless it returns `PASS_ON`.
 * 3. **An open dialog, menu or list box** blocks all listeners that existed before it, whichever component renders it.
 *    It is recognized by its `role`, so a toolbar that merely floats must not have one of these roles. Surfaces of Reka
 *    UI close on Escape by themselves.
 *
 * Key names are those of `KeyboardEvent.key`, prefixed with `Mod+` for Ctrl or Cmd, and with `Alt+`. Handlers check
 * Shift themselves. `Character` matches any other key that types a single character.
 */
export function useKeys(keys: Keys, { when = true, anywhere = false, coversPage = false }: Options = {}) {
  useListening()
  const component = getCurrentInstance()?.proxy
  const isOpen = computed(() => Boolean(toValue(when)))
  watchPostEffect(onCleanup => {
    if (!isOpen.value) return
    const listener: Listener = { keys, anywhere, coversPage, below: new Set(), root: () => component?.$el }
    listeners.unshift(listener)
    // Read after the next tick, when all surfaces that open together are rendered, also in other layers.
    nextTick(() => (listener.below = new Set(openSurfaces())))
    onCleanup(() => listeners.splice(listeners.indexOf(listener), 1))
  })
}

/** Returned by a handler to pass the key on to the next listener. */
export const PASS_ON = Symbol('pass on')

type Keys = Record<string, (event: KeyboardEvent) => unknown>
interface Options {
  /** Whether the listener is active. Becoming true counts as opening. */
  when?: MaybeRefOrGetter<boolean>
  /**
   * Whether handlers run before the focused element, even a text field. Needed for Escape in the rich-text editor,
   * which consumes it.
   */
  anywhere?: boolean
  /**
   * For a notice that covers the whole page: blocks all other listeners, including later ones and those of Reka UI. The
   * caller must make the covered elements `inert`, or a field below would keep the focus.
   */
  coversPage?: boolean
}
interface Listener extends Required<Pick<Options, 'anywhere' | 'coversPage'>> {
  keys: Keys
  /** Surfaces that were open before this listener, or opened together with it. */
  below: Set<Element>
  root(): Node | undefined
}

/** Active listeners, latest first. */
const listeners: Listener[] = []

const openSurfaces = () => [...document.querySelectorAll(SURFACES)].filter(each => !isLeaving(each))

const FIELDS = [
  'input:not([type=checkbox], [type=radio], [type=button], [type=submit])',
  'textarea',
  'select',
  '[contenteditable]:not([contenteditable=false])',
  '[role=textbox]',
  '[role=combobox]',
].join()
const PASSES_FIELDS = /^(Escape|Mod\+\d)$/
export const isInField = ({ target }: Event) => target instanceof Element && target.closest(FIELDS) !== null

/** Whether a listener is behind an open dialog. Its page may have been loaded after the dialog opened. */
function isBehindDialog({ root }: Listener) {
  const node = root()
  return Boolean((node instanceof Element ? node : node?.parentElement)?.closest('[data-aria-hidden]'))
}
function unblockedListeners() {
  const notice = listeners.find(({ coversPage }) => coversPage)
  if (notice) return [notice]
  const shown = openSurfaces()
  return listeners.filter(listener => shown.every(each => listener.below.has(each)) && !isBehindDialog(listener))
}

/** Whether Alt was only used to type a special character, as on a Mac. */
const isTypedWithAlt = (key: string) => key.length === 1 && navigator.userAgent.includes('Macintosh')
export const keyNameOf = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent) =>
  `${ctrlKey || metaKey ? 'Mod+' : ''}${altKey && !isTypedWithAlt(key) ? 'Alt+' : ''}${key}`

/** Returns a listener's handler for a key, unless the key edits the focused field. */
function handlerFor({ keys, anywhere }: Listener, event: KeyboardEvent) {
  const name = keyNameOf(event)
  const handler = Object.hasOwn(keys, name) ? keys[name] : name.length === 1 ? keys.Character : undefined
  return handler && (anywhere || PASSES_FIELDS.test(name) || !isInField(event)) ? handler : undefined
}

/** Listeners that still have to be called for the pressed key. */
let remaining: Listener[] = []

/** Calls the handlers in order. If `isEarly`, stops before the first one that must wait for the focused element. */
function callHandlers(event: KeyboardEvent, isEarly: boolean) {
  while (remaining.length) {
    const next = remaining[0]!
    const handler = listeners.includes(next) && handlerFor(next, event)
    if (handler && isEarly && !next.anywhere) return
    remaining.shift()
    if (!handler || handler(event) === PASS_ON) continue
    remaining = []
    event.preventDefault()
    event.stopPropagation()
  }
}

/**
 * Selects the listeners before the first handler runs, since a handler may close an open surface. Reka UI listens on
 * the window, so the listener on the document runs just before it.
 */
const useListening = createSharedComposable(() => {
  useEventListener(
    window,
    'keydown',
    event => {
      // Most keys only type text and have no handler. Then the search for open dialogs is skipped.
      const isHandled = !event.isComposing && listeners.some(listener => handlerFor(listener, event))
      remaining = isHandled ? unblockedListeners() : []
      callHandlers(event, true)
    },
    { capture: true },
  )
  useEventListener(document, 'keydown', event => {
    if (!event.defaultPrevented) callHandlers(event, false)
    // During a composition, Escape only cancels the composition. Some systems still send the key to the page.
    if (event.isComposing || listeners.some(({ coversPage }) => coversPage)) event.stopPropagation()
  })
})
