import { createSharedComposable, useEventListener } from '@vueuse/core'
import { computed, getCurrentInstance, type MaybeRefOrGetter, nextTick, toValue, watchPostEffect } from 'vue'
import { isLeaving, SURFACES } from './elements.ts'

/**
 * The one place where the page listens to keys: whatever isn't pressed for a single element is registered here.
 *
 *     useKeys({ Escape: unselect, Delete: remove, 'Mod+1': chooseFirstTool })
 *     useKeys({ ArrowDown: next, Enter: choose, Escape: close }, { when: isOpen, anywhere: true })
 *
 * A key goes this way:
 * 1. **The element that has the focus** comes first. A key whose default it prevents is its own, and a text field keeps
 *    all that edits; only Escape and Ctrl or Cmd with a digit get past one.
 * 2. **Whoever opened last** is asked next: when its component was mounted, or when `when` became true. Of those that
 *    came together, the inner one. An answer ends the key's way, and no default follows; `PASS_ON` lets it go on.
 * 3. **A dialog, menu or list box counts as open**, whoever drew it: while one is shown, nothing that was there before
 *    hears any key. It is known by its `role`, which a bar that merely floats must not have. Those of the headless kit
 *    close on Escape by themselves.
 *
 * Names are those of `KeyboardEvent.key`, after `Mod+` for Ctrl or Cmd and `Alt+`; Shift is left to the answer.
 * `Character` stands for whatever else writes a letter, a digit, a sign or a blank.
 */
export function useKeys(keys: Keys, { when = true, anywhere = false, coversPage = false }: Options = {}) {
  useListening()
  const component = getCurrentInstance()?.proxy
  const isOpen = computed(() => Boolean(toValue(when)))
  watchPostEffect(onCleanup => {
    if (!isOpen.value) return
    const listener: Listener = { keys, anywhere, coversPage, below: new Set(), root: () => component?.$el }
    listeners.unshift(listener)
    // Read only when all that opens together is drawn, in other layers too.
    nextTick(() => (listener.below = new Set(openSurfaces())))
    onCleanup(() => listeners.splice(listeners.indexOf(listener), 1))
  })
}

/** Returned by an answer that leaves the key to whoever comes next. */
export const PASS_ON = Symbol('pass on')

type Keys = Record<string, (event: KeyboardEvent) => unknown>
interface Options {
  /** While it is false, nothing is heard. Turning true counts as opening. */
  when?: MaybeRefOrGetter<boolean>
  /** Asked even before the element that has the focus, text fields included. The rich-text editor keeps every Escape. */
  anywhere?: boolean
  /**
   * For a notice over the whole page: nothing else hears a key, also what opens later or belongs to the headless kit.
   * Whoever shows the notice makes what it covers `inert`, or a field below would keep the focus.
   */
  coversPage?: boolean
}
interface Listener extends Required<Pick<Options, 'anywhere' | 'coversPage'>> {
  keys: Keys
  /** What floated already when this one opened, or opened with it. */
  below: Set<Element>
  root(): Node | undefined
}

/** The latest first. */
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

/** A page that was loaded below an open dialog came later, and lies below it all the same. */
function isBehindDialog({ root }: Listener) {
  const node = root()
  return Boolean((node instanceof Element ? node : node?.parentElement)?.closest('[data-aria-hidden]'))
}
function whoHears() {
  const notice = listeners.find(({ coversPage }) => coversPage)
  if (notice) return [notice]
  const shown = openSurfaces()
  return listeners.filter(listener => shown.every(each => listener.below.has(each)) && !isBehindDialog(listener))
}

/** A Mac writes signs with Alt. */
const isSign = (key: string) => key.length === 1 && navigator.userAgent.includes('Macintosh')
export const nameOf = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent) =>
  `${ctrlKey || metaKey ? 'Mod+' : ''}${altKey && !isSign(key) ? 'Alt+' : ''}${key}`

/** What a listener does about a key, unless that edits the field which has the focus. */
function answerOf({ keys, anywhere }: Listener, event: KeyboardEvent) {
  const name = nameOf(event)
  const answer = Object.hasOwn(keys, name) ? keys[name] : name.length === 1 ? keys.Character : undefined
  return answer && (anywhere || PASSES_FIELDS.test(name) || !isInField(event)) ? answer : undefined
}

/** Those who have yet to be asked about the key that is pressed. */
let waiting: Listener[] = []

/** Asks one after the other. Before the focused element has heard the key, only those who want it from anywhere. */
function ask(event: KeyboardEvent, isEarly: boolean) {
  while (waiting.length) {
    const next = waiting[0]!
    const answer = listeners.includes(next) && answerOf(next, event)
    if (answer && isEarly && !next.anywhere) return
    waiting.shift()
    if (!answer || answer(event) === PASS_ON) continue
    waiting = []
    event.preventDefault()
    event.stopPropagation()
  }
}

/**
 * Lists who is to hear a key before the first one does, since an answer may close what is open. The headless kit
 * listens on the window: the document is heard just before it.
 */
const useListening = createSharedComposable(() => {
  useEventListener(
    window,
    'keydown',
    event => {
      // Most keys are letters in a text, which nobody else answers: the page isn't searched for dialogs then.
      const isAnswered = !event.isComposing && listeners.some(listener => answerOf(listener, event))
      waiting = isAnswered ? whoHears() : []
      ask(event, true)
    },
    { capture: true },
  )
  useEventListener(document, 'keydown', event => {
    if (!event.defaultPrevented) ask(event, false)
    // While a word is being composed, Escape gives up that word. Not every system hides the key from the page.
    if (event.isComposing || listeners.some(({ coversPage }) => coversPage)) event.stopPropagation()
  })
})
