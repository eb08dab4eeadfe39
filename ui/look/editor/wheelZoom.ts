import { convertCoordinate, CoordinateSpace, pointerCoordinate } from '../values/coordinates.ts'
import { MAX_ZOOM, MIN_ZOOM } from './camera.ts'
import type { Rendering } from './context.ts'

/** Zooms around the pointer, so that the point under it stays in place. */
export function useWheelZoom({
  camera,
  coordinateConversionContext,
}: Pick<Rendering, 'camera' | 'coordinateConversionContext'>) {
  return {
    onWheel(event: WheelEvent) {
      event.preventDefault()
      const { canvas, position, zoom } = camera.value
      const wanted = Math.min(Math.max(zoom * 1.001 ** -event.deltaY, MIN_ZOOM), MAX_ZOOM)
      if (wanted === zoom) return
      if (canvas) {
        const pointer = convertCoordinate(
          coordinateConversionContext,
          pointerCoordinate(event),
          CoordinateSpace.Container,
        )
        const factor = wanted / zoom
        const moved = (at: number, middle: number, offset: number) => factor * (at - middle + offset) + middle - at
        camera.value.position = {
          x: moved(pointer.x, canvas.offsetWidth / 2, position.x),
          y: moved(pointer.y, canvas.offsetHeight / 2, position.y),
        }
      }
      camera.value.setZoom(wanted)
    },
  }
}
