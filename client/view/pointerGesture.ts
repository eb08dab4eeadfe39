import type { Ref } from 'vue'
import { unbuilt } from '../unbuilt.ts'

export interface PointerGestureOptions<Arguments extends unknown[]> {
  /** False keeps the gesture from starting. */
  onPointerDown?(event: PointerEvent, ...given: Arguments): unknown
  onPointerMove(event: PointerEvent): void
  onPointerUp?(event: PointerEvent): void
}
export interface PointerGesture<Arguments extends unknown[]> {
  isDoingGesture: Readonly<Ref<boolean>>
  onPointerDown(event: PointerEvent, ...given: Arguments): void
}

/** Follows the pointer from where it goes down until it is up again. */
export function usePointerGesture<Arguments extends unknown[] = []>(
  _options: PointerGestureOptions<Arguments>,
): PointerGesture<Arguments> {
  return unbuilt()
}
