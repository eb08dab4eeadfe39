import type { Rendering } from '../context.ts'
import { type Coordinate, coordinateDelta, pointerCoordinate } from '../../values/coordinates.ts'
import { PAN_CLICK_TOLERANCE } from '../../values/geometry.ts'
import { usePointerGesture } from './pointerGesture.ts'

/** Pans the look with the pointer while the Move tool is active. */
export function usePanning({ camera, tool }: Pick<Rendering, 'camera' | 'tool'>) {
  let last: Coordinate | null = null
  const { isDoingGesture, onPointerDown } = usePointerGesture({
    onPointerDown(event) {
      if (!tool.value.pans) return false
      last = pointerCoordinate(event)
    },
    onPointerMove(event) {
      const point = pointerCoordinate(event)
      if (last) camera.value.applyCoordinateDeltaToPosition(coordinateDelta(last, point))
      last = point
    },
    onPointerUp(event) {
      if (last) {
        const { deltaX, deltaY } = coordinateDelta(last, pointerCoordinate(event))
        if (Math.max(Math.abs(deltaX), Math.abs(deltaY)) > PAN_CLICK_TOLERANCE) event.preventDefault()
      }
      last = null
    },
  })
  return { isPanning: isDoingGesture, startPanning: onPointerDown }
}
