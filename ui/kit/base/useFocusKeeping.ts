import { useEventListener, useMutationObserver } from '@vueuse/core'
import { type MaybeRefOrGetter, toValue, watch } from 'vue'
import { useAppLayoutStore } from './appLayout.ts'
import { CONTROLS, SURFACES } from './elements.ts'

/**
 * Leads the focus on when what had it goes away: a deleted row, the menu that opened a dialog, a button that is busy.
 * It would fall to the page's body, and with the keyboard one would begin anew at the top of the page.
 *
 * It goes to what has come in its place: the same control of the next row, else whatever is nearest. When a whole
 * dialog or menu has gone, it goes back to where it was before. Whoever knows a better place puts it there at once and
 * is left alone, and so is who presses beside all controls. On another page (`path`) nothing is looked for, nor for
 * fingers: a field would bring up its keyboard.
 */
export function useFocusKeeping(path: MaybeRefOrGetter<string>) {
  const layout = useAppLayoutStore()
  /** Where the focus was last on the page, and in each dialog or menu that was opened from there. */
  let trail: Place[] = []
  const forget = () => (trail = [])
  watch(() => toValue(path), forget, { flush: 'sync' })

  function isLost() {
    const { activeElement, body } = document
    const last = trail.at(-1)
    return last && (!activeElement || activeElement === body || isStandIn(activeElement, last))
  }
  function lead() {
    while (isLost()) {
      const last = trail.at(-1)!
      if (last.element.isConnected) return last.element.focus({ preventScroll: true })
      if (focusNear(last)) return
      trail.pop()
    }
  }
  const look = () => layout.isHoverable && isLost() && setTimeout(lead)
  useEventListener(document, 'focusin', ({ target }) => {
    const element = target as HTMLElement
    const surface = element.closest(SURFACES)
    const known = trail.findIndex(place => place.surface === surface)
    const place = trail[known]
    if (known >= 0) trail = trail.slice(0, known)
    if (place && isStandIn(element, place)) {
      trail.push(place)
      look()
    } else trail.push({ element, surface, levels: levelsOf(element) })
  })
  // Heard before the element itself hears it, and may go away for that reason.
  useEventListener(
    document,
    'blur',
    async ({ target, relatedTarget }) => {
      if (relatedTarget || !(target instanceof Element)) return
      await null
      if (target.isConnected && !target.matches(':disabled') && document.activeElement === document.body) forget()
    },
    { capture: true },
  )
  // Beside an open menu or select nothing can be hit, and the press would still take the focus away.
  useEventListener(document, 'mousedown', event => {
    if (event.target === document.documentElement) event.preventDefault()
  })
  useMutationObserver(() => document.body, look, { childList: true, subtree: true, attributeFilter: ['disabled'] })
}

interface Level {
  node: Element
  parent: Element | null
  next: Element | null
  previous: Element | null
}
interface Place {
  element: HTMLElement
  surface: Element | null
  /** From the element outwards. */
  levels: Level[]
}

/** Whether a dialog or menu has taken the focus itself, in place of a control inside it that has gone. */
const isStandIn = (focused: Element, { element, surface }: Place) =>
  focused === surface && focused !== element && !element.isConnected

function levelsOf(element: Element) {
  const levels: Level[] = []
  for (let node: Element | null = element; node && !node.matches(`${SURFACES}, main`); node = node.parentElement)
    levels.push({
      node,
      parent: node.parentElement,
      next: node.nextElementSibling,
      previous: node.previousElementSibling,
    })
  return levels
}

const controlsOf = (node: Element) =>
  [node, ...node.querySelectorAll(CONTROLS)].filter(
    (each): each is HTMLElement => each instanceof HTMLElement && each.tabIndex >= 0,
  )
/** What is hidden, disabled or inert takes no focus. */
function focusFirst(controls: (HTMLElement | undefined)[]) {
  return controls.some(control => {
    control?.focus({ preventScroll: true })
    return control && control === document.activeElement
  })
}

function focusNear({ element, surface, levels }: Place) {
  if (surface && !surface.isConnected) return false
  for (const { node, parent, next, previous } of levels) {
    // The same entry may stand somewhere else by now, as a member whose role was changed.
    const moved = node.id && document.getElementById(node.id)
    const position = controlsOf(node).indexOf(element)
    const tryIn = (found: Element) => focusFirst([controlsOf(found)[position], ...controlsOf(found)])
    if (moved && tryIn(moved)) return true
    if (!parent?.isConnected) continue
    const successor = previous ? isIn(parent, previous)?.nextElementSibling : parent.firstElementChild
    for (let each = successor ?? isIn(parent, next); each; each = each.nextElementSibling) if (tryIn(each)) return true
    for (let each = isIn(parent, previous); each; each = each.previousElementSibling) if (tryIn(each)) return true
    if (focusFirst(controlsOf(parent))) return true
  }
  return surface instanceof HTMLElement && focusFirst([surface])
}
const isIn = (parent: Element, node: Element | null) => (node?.parentElement === parent ? node : null)
