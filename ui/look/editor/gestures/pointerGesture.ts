import { onScopeDispose, readonly, type Ref, ref } from 'vue'

interface PointerGestureOptions<Arguments extends unknown[]> {
  /** Returns false to prevent the gesture. */
  onPointerDown?(event: PointerEvent, ...given: Arguments): unknown
  onPointerMove(event: PointerEvent): void
  onPointerUp?(event: PointerEvent): void
}
interface PointerGesture<Arguments extends unknown[]> {
  isDoingGesture: Readonly<Ref<boolean>>
  onPointerDown(event: PointerEvent, ...given: Arguments): void
}

/** Tracks the pointer from its press to its release. */
export function usePointerGesture<Arguments extends unknown[] = []>(
  options: PointerGestureOptions<Arguments>,
): PointerGesture<Arguments> {
  const isDoingGesture = ref(false)
  let pointerId = -1
  let captor: Element | null = null
  /** Latest move, which is handled in the next frame. */
  let waiting: PointerEvent | null = null
  let frame = 0

  function onPointerDown(event: PointerEvent, ...given: Arguments) {
    if (isDoingGesture.value || options.onPointerDown?.(event, ...given) === false) return
    pointerId = event.pointerId
    captor = event.target instanceof Element ? event.target : null
    captor?.setPointerCapture(pointerId)
    isDoingGesture.value = true
    window.addEventListener('pointermove', move)
    window.addEventListener('pointerout', leave)
    window.addEventListener('pointerup', finish)
  }
  function move(event: PointerEvent) {
    if (event.pointerId !== pointerId) return
    waiting = event
    frame ||= requestAnimationFrame(applyMove)
  }
  function applyMove() {
    cancelAnimationFrame(frame)
    frame = 0
    const event = waiting
    waiting = null
    if (event) options.onPointerMove(event)
  }
  /**
   * Ends the gesture only if the pointer leaves the page. A quick first move can leave the element before that has
   * captured the pointer.
   */
  function leave(event: PointerEvent) {
    if (!event.relatedTarget) finish(event)
  }
  function finish(event: PointerEvent) {
    if (event.pointerId !== pointerId) return
    // Handle the last move now, since a quick drag can end before its frame.
    applyMove()
    options.onPointerUp?.(event)
    if (captor?.hasPointerCapture(pointerId)) captor.releasePointerCapture(pointerId)
    end()
  }
  function end() {
    window.removeEventListener('pointermove', move)
    window.removeEventListener('pointerout', leave)
    window.removeEventListener('pointerup', finish)
    isDoingGesture.value = false
    cancelAnimationFrame(frame)
    frame = 0
    waiting = null
  }
  onScopeDispose(end)
  return { isDoingGesture: readonly(isDoingGesture), onPointerDown }
}
