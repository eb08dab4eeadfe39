import { onScopeDispose, readonly, type Ref, ref } from 'vue'

interface PointerGestureOptions<Arguments extends unknown[]> {
  /** False keeps the gesture from starting. */
  onPointerDown?(event: PointerEvent, ...given: Arguments): unknown
  onPointerMove(event: PointerEvent): void
  onPointerUp?(event: PointerEvent): void
}
interface PointerGesture<Arguments extends unknown[]> {
  isDoingGesture: Readonly<Ref<boolean>>
  onPointerDown(event: PointerEvent, ...given: Arguments): void
}

/** Follows the pointer from where it goes down until it is up again. */
export function usePointerGesture<Arguments extends unknown[] = []>(
  options: PointerGestureOptions<Arguments>,
): PointerGesture<Arguments> {
  const isDoingGesture = ref(false)
  let frame = 0
  let captor: Element | null = null

  function onPointerDown(event: PointerEvent, ...given: Arguments) {
    if (options.onPointerDown?.(event, ...given) === false) return
    captor = event.target instanceof Element ? event.target : null
    captor?.setPointerCapture(event.pointerId)
    isDoingGesture.value = true
    window.addEventListener('pointermove', move)
    window.addEventListener('pointerout', finish)
    window.addEventListener('pointerup', finish)
  }
  function move(event: PointerEvent) {
    frame = requestAnimationFrame(() => options.onPointerMove(event))
  }
  function finish(event: PointerEvent) {
    options.onPointerUp?.(event)
    if (captor?.hasPointerCapture(event.pointerId)) captor.releasePointerCapture(event.pointerId)
    end()
  }
  function end() {
    window.removeEventListener('pointermove', move)
    window.removeEventListener('pointerout', finish)
    window.removeEventListener('pointerup', finish)
    isDoingGesture.value = false
    cancelAnimationFrame(frame)
  }
  onScopeDispose(end)
  return { isDoingGesture: readonly(isDoingGesture), onPointerDown }
}
