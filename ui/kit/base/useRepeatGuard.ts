import { useEventListener } from '@vueuse/core'
import { CONTROLS, isLeaving, SURFACES } from './elements.ts'
import { isInField, keyNameOf } from './useKeys.ts'

const capture = { capture: true }

/**
 * Maximum time in milliseconds and distance in pixels between repeated taps. The browser counts repeated taps as well,
 * but starts again after the third. Users who tap one row of a list after another take longer for each.
 */
const DOUBLE_TAP = { time: 400, distance: 20 }
/** Time that users need to notice a dialog or menu that the first tap has opened, in milliseconds. */
const NEW_SURFACE_TIME = 800

/** Keys that move the focus or type text while they are held. */
const REPEATABLE_KEYS = /^(Arrow\w+|Page\w+|Tab|\S)$/

/** Returns the control that a click activates, or else the clicked element. */
function controlAt(element: Element) {
  const control = element.closest(`label, ${CONTROLS}`) ?? element
  // The browser sends another click to the field of a clicked label.
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control
}

/** Cancels an event. Its propagation is stopped, too, since menu options ignore `preventDefault`. */
function swallow(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * Ignores the second click of a double click, and the repeats of a held key, if they hit another control than the first
 * one. Otherwise they would activate a control that has just appeared there, such as the next row's "Delete", the next
 * step of a dialog or "Sign Out". Quick clicks on the same button all count.
 *
 * Therefore a control that replaces another one must be a new element, with its own `key` in the template.
 */
export function useRepeatGuard() {
  let first: Element | null = null
  // A disabled button receives no click, but it may be enabled before the second one.
  const press = ({ target }: Event) => {
    const control = controlAt(target as Element)
    if (control.matches(':disabled')) first = control
  }
  let latest: PointerEvent | undefined
  /** Dialogs and menus that were open at the first click. */
  let previousSurfaces = new WeakSet<Element>()
  /** When the first click was handled. If the page was busy, that is later than the click's own time. */
  let handledAt = 0
  function isRepeat({ detail, timeStamp, clientX, clientY, target }: MouseEvent) {
    if (detail > 1) return true
    if (latest?.pointerType !== 'touch') return false
    const surface = (target as Element).closest(SURFACES)
    const isNew = surface !== null && !previousSurfaces.has(surface)
    const isEarly =
      timeStamp - latest.timeStamp < DOUBLE_TAP.time || (isNew && timeStamp - handledAt < NEW_SURFACE_TIME)
    return isEarly && Math.hypot(clientX - latest.clientX, clientY - latest.clientY) <= DOUBLE_TAP.distance
  }
  // A second press elsewhere moves the focus only to a field, and not away from one that the first has opened.
  const pressAgain = (event: MouseEvent) => {
    if (isRepeat(event) && controlAt(event.target as Element) !== first && !isInField(event)) event.preventDefault()
  }
  const click = (event: PointerEvent) => {
    // Clicks by keyboard or script have no count.
    if (!event.detail) return
    const control = controlAt(event.target as Element)
    if (!isRepeat(event)) {
      first = control
      previousSurfaces = new WeakSet(document.querySelectorAll(SURFACES))
      handledAt = performance.now()
    } else if (control !== first || isLeaving(control)) swallow(event)
    latest = event
  }
  let focused: Element | null = null
  const hold = (event: KeyboardEvent) => {
    const { activeElement } = document
    if (!event.repeat) focused = activeElement
    else if (activeElement !== focused && !REPEATABLE_KEYS.test(keyNameOf(event))) swallow(event)
  }
  useEventListener(window, 'pointerdown', press, capture)
  useEventListener(window, 'mousedown', pressAgain, capture)
  useEventListener(window, 'click', click, capture)
  useEventListener(window, 'keydown', hold, capture)
}
