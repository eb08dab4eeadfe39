import { useEventListener, useMutationObserver } from '@vueuse/core'
import { type MaybeRefOrGetter, toValue, watch } from 'vue'
import { useAppLayoutStore } from './appLayout.ts'
import { CONTROLS, SURFACES } from './elements.ts'

/**
 * Moves the focus when the focused element is removed or disabled, such as a deleted row, a menu that opened a dialog,
 * or a busy button. Otherwise the body would get the focus, and keyboard users would start again at the top of the
 * page.
 *
 * The focus moves to the same control of the next row, or else to the nearest control. When a dialog or menu closes,
 * the focus returns to the element that had it before. Nothing happens if other code has already moved the focus, if
 * the user clicks outside all controls, or after a navigation to another `path`. Devices without a mouse are excluded,
 * since a focused field would open the on-screen keyboard.
 */
export function useFocusRecovery(path: MaybeRefOrGetter<string>) {
  const layout = useAppLayoutStore()
  /** The last focused element of the page, and of each dialog or menu that was opened from there. */
  let trail: Place[] = []
  const forget = () => (trail = [])
  watch(() => toValue(path), forget, { flush: 'sync' })

  function isLost() {
    const { activeElement, body } = document
    const last = trail.at(-1)
    return last && (!activeElement || activeElement === body || isStandIn(activeElement, last))
  }
  function restoreFocus() {
    while (isLost()) {
      const last = trail.at(-1)!
      if (last.element.isConnected) return last.element.focus({ preventScroll: true })
      if (focusNear(last)) return
      trail.pop()
    }
  }
  const checkFocus = () => layout.isHoverable && isLost() && setTimeout(restoreFocus)
  useEventListener(document, 'focusin', ({ target }) => {
    const element = target as HTMLElement
    const surface = element.closest(SURFACES)
    const known = trail.findIndex(place => place.surface === surface)
    const place = trail[known]
    if (known >= 0) trail = trail.slice(0, known)
    if (place && isStandIn(element, place)) {
      trail.push(place)
      checkFocus()
    } else trail.push({ element, surface, levels: levelsOf(element) })
  })
  // Captured, since the element's own blur listeners may remove it.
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
  // Outside an open menu or select, a press hits only the root element, but it would still remove the focus.
  useEventListener(document, 'mousedown', event => {
    if (event.target === document.documentElement) event.preventDefault()
  })
  useMutationObserver(() => document.body, checkFocus, {
    childList: true,
    subtree: true,
    attributeFilter: ['disabled'],
  })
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
  /** From the element to its outermost ancestor. */
  levels: Level[]
}

/** Whether a dialog or menu itself has the focus because the focused control inside it was removed. */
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
/** Focuses the first control that accepts the focus, as hidden, disabled and inert ones do not. */
function focusFirst(controls: (HTMLElement | undefined)[]) {
  return controls.some(control => {
    control?.focus({ preventScroll: true })
    return control && control === document.activeElement
  })
}

function focusNear({ element, surface, levels }: Place) {
  if (surface && !surface.isConnected) return false
  for (const { node, parent, next, previous } of levels) {
    // The row may have moved elsewhere, such as a member whose role was changed.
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
