import { clamp } from '@vueuse/core'
import { onScopeDispose, type Ref, ref } from 'vue'

/** Position in an area, from 0 at its top left corner to 1 at its bottom right corner. */
interface Point {
  x: number
  y: number
}
const fraction = (distance: number, length: number) => clamp(distance / length, 0, 1) || 0

/**
 * Picks a position in an area by a press, or by dragging the area's handle, which keeps its distance from the pointer.
 * Moves are applied once per frame, and the last one always. The click that ends a drag is ignored.
 */
export function usePointPicker(area: Readonly<Ref<HTMLElement | null>>, pick: (point: Point) => void) {
  const dragging = ref(false)
  let endDrag: (() => void) | null = null
  onScopeDispose(() => endDrag?.())

  function pickAt({ x, y }: Point) {
    const { left, top, width, height } = area.value!.getBoundingClientRect()
    pick({ x: fraction(x - left, width), y: fraction(y - top, height) })
  }
  function onPointerdown(press: PointerEvent) {
    if (press.button !== 0) return
    endDrag?.()
    const handle = area.value!.querySelector<HTMLElement>('[role=slider]')!
    const held = handle.contains(press.target as Node)
    const { left, top, width, height } = handle.getBoundingClientRect()
    const offset = held ? { x: press.clientX - left - width / 2, y: press.clientY - top - height / 2 } : { x: 0, y: 0 }
    const pointUnder = ({ clientX, clientY }: MouseEvent) => ({ x: clientX - offset.x, y: clientY - offset.y })
    handle.focus({ preventScroll: true })

    let latest = held ? null : pointUnder(press)
    if (latest) pickAt(latest)
    let frame = 0
    const { cursor } = document.body.style
    const listening = new AbortController()
    const { signal } = listening
    const follow = (event: PointerEvent) => {
      if (event.pointerId !== press.pointerId) return
      latest = pointUnder(event)
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => pickAt(latest!))
    }
    endDrag = () => {
      endDrag = null
      listening.abort()
      cancelAnimationFrame(frame)
      document.body.style.cursor = cursor
      dragging.value = false
      if (latest && area.value) pickAt(latest)
      swallowClick()
    }
    const release = (event: PointerEvent) => {
      if (event.pointerId === press.pointerId) endDrag?.()
    }
    document.body.style.cursor = 'none'
    dragging.value = true
    window.addEventListener('pointermove', follow, { signal })
    window.addEventListener('pointerup', release, { signal })
    window.addEventListener('pointercancel', release, { signal })
  }
  const onClick = (click: MouseEvent) => pickAt({ x: click.clientX, y: click.clientY })
  return { dragging, onPointerdown, onClick }
}

function swallowClick() {
  const swallow = (event: Event) => event.stopPropagation()
  window.addEventListener('click', swallow, { capture: true, once: true })
  // The click can be delayed after a touch, and is missing after a drag out of the window.
  setTimeout(() => window.removeEventListener('click', swallow, { capture: true }), 100)
}

const ARROWS: Record<string, readonly [x: number, y: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}
/** Returns the steps to the right and upwards for an arrow key, times ten with Shift, or null for other keys. */
export function arrowStep({ key, shiftKey }: KeyboardEvent) {
  const step = ARROWS[key]
  return step ? (step.map(part => part * (shiftKey ? 10 : 1)) as [number, number]) : null
}
