import { expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { convertCoordinate, CoordinateSpace } from '../values/coordinates.ts'
import { translation } from '../values/matrix.ts'
import { Camera } from './camera.ts'
import { useWheelZoom } from './wheelZoom.ts'

const { Canvas, Display, Viewport } = CoordinateSpace
const canvas = { offsetWidth: 400, offsetHeight: 200 } as HTMLCanvasElement
function see(zoom = 1) {
  const markNeedsRender = vi.fn()
  const camera = new Camera(canvas, markNeedsRender)
  camera.setZoom(zoom)
  const context = { camera, containerMatrix: translation(30, 40) }
  const { onWheel } = useWheelZoom({ camera: shallowRef(camera), coordinateConversionContext: context })
  const turnWheel = (deltaY: number, clientX: number, clientY: number) =>
    onWheel({ deltaY, clientX, clientY, preventDefault() {} } as WheelEvent)
  const canvasPointAt = (x: number, y: number) => {
    const point = convertCoordinate(context, { coordinateSpace: Viewport, x, y }, Canvas)
    return [point.x, point.y].map(value => Math.round(value * 1000) / 1000)
  }
  return { camera, context, turnWheel, canvasPointAt, markNeedsRender }
}

it.each([
  ['in', -200],
  ['out', 300],
])('zooms %s around the pointer', (_, deltaY) => {
  const { camera, turnWheel, canvasPointAt } = see(2)
  camera.applyCoordinateDeltaToPosition({ deltaX: 25, deltaY: -10 })
  const before = canvasPointAt(100, 90)
  turnWheel(deltaY, 100, 90)
  expect(camera.zoom).toBeCloseTo(2 * 1.001 ** -deltaY)
  expect(canvasPointAt(100, 90)).toEqual(before)
})

it('limits the zoom, and requests no frame beyond its limits', () => {
  const { camera, turnWheel, markNeedsRender } = see(4)
  turnWheel(-1000, 0, 0)
  expect(camera.zoom).toBe(5)
  const { position } = camera
  markNeedsRender.mockClear()
  turnWheel(-100, 0, 0)
  expect([camera.position, markNeedsRender.mock.calls.length]).toEqual([position, 0])
  camera.setZoom(0.2)
  expect(camera.zoom).toBe(0.5)
})

it('converts coordinates between the viewport and the canvas only', () => {
  const { camera, context, canvasPointAt } = see(2)
  // Zooming doesn't move the center of the canvas.
  expect(canvasPointAt(230, 140)).toEqual([200, 100])
  camera.applyCoordinateDeltaToPosition({ deltaX: 20, deltaY: 0 })
  expect(canvasPointAt(230, 140)).toEqual([210, 100])
  const back = convertCoordinate(context, { coordinateSpace: Canvas, x: 210, y: 100 }, Viewport)
  expect(back).toEqual({ coordinateSpace: Viewport, x: 230, y: 140 })
  expect(() => convertCoordinate(context, { coordinateSpace: Display, x: 0, y: 0 }, Canvas)).toThrow(
    'Unsupported conversion from Display to Canvas',
  )
})
