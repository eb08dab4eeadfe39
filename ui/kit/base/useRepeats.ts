import { useEventListener } from '@vueuse/core'
import { CONTROLS, isLeaving } from './elements.ts'
import { isInField, nameOf } from './useKeys.ts'

const capture = { capture: true }

/**
 * How long after a tap, in milliseconds, and how near to it, in pixels, the next one still belongs to it. The browser
 * counts them as well, but begins anew after the third. Whoever goes through a list by finger takes longer for each row.
 */
const DOUBLE_TAP = { time: 400, distance: 20 }

/** Keys that lead the focus on while they are held, or write. */
const GOING_ON = /^(Arrow\w+|Page\w+|Tab|\S)$/

/** The button, link, option or field that a click is for, else the very spot. */
function controlAt(spot: Element) {
  const control = spot.closest(`label, ${CONTROLS}`) ?? spot
  // A click on a label is followed by another one on its field.
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control
}

/** The options of a menu act whether or not the default was prevented. */
function swallow(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * The second click of a double one belongs to what the first has hit, and so do the repeats of a key that is held. They
 * do nothing to what has come up or moved into that place since, such as the next row's "Delete", the next step of a
 * dialog or "Sign Out". Whoever clicks one and the same button quickly means each click.
 *
 * So whatever takes the place of something else has to be another element: with a `key` of its own in the template.
 */
export function useRepeats() {
  let first: Element | null = null
  // A button that is disabled hears no click, but may be enabled by the second one.
  const press = ({ target }: Event) => {
    const control = controlAt(target as Element)
    if (control.matches(':disabled')) first = control
  }
  let latest: PointerEvent | undefined
  const isRepeat = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    detail > 1 ||
    (latest?.pointerType === 'touch' &&
      timeStamp - latest.timeStamp < DOUBLE_TAP.time &&
      Math.hypot(clientX - latest.clientX, clientY - latest.clientY) <= DOUBLE_TAP.distance)
  // The second press takes the focus to a field alone, not away from the one that the first has opened.
  const pressAgain = (event: MouseEvent) => {
    if (isRepeat(event) && controlAt(event.target as Element) !== first && !isInField(event)) event.preventDefault()
  }
  const click = (event: PointerEvent) => {
    // Those of the keyboard and of scripts aren't counted.
    if (!event.detail) return
    const control = controlAt(event.target as Element)
    if (!isRepeat(event)) first = control
    else if (control !== first || isLeaving(control)) swallow(event)
    latest = event
  }
  let focused: Element | null = null
  const hold = (event: KeyboardEvent) => {
    const { activeElement } = document
    if (!event.repeat) focused = activeElement
    else if (activeElement !== focused && !GOING_ON.test(nameOf(event))) swallow(event)
  }
  useEventListener(window, 'pointerdown', press, capture)
  useEventListener(window, 'mousedown', pressAgain, capture)
  useEventListener(window, 'click', click, capture)
  useEventListener(window, 'keydown', hold, capture)
}
