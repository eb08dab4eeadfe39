import type { Size, View } from '../scene/view.ts'
import { inverse, type Matrix, multiply, scaling, translation } from '../values/matrix.ts'

export const MIN_ZOOM = 0.5
export const MAX_ZOOM = 5

/** Pan and zoom of a look. Each change requests a frame. */
export class Camera {
  position = { x: 0, y: 0 }
  private scale = 1

  constructor(
    readonly canvas: HTMLCanvasElement | null,
    private readonly markNeedsRender: () => void,
  ) {}
  static fromCamera(camera: Camera, canvas: HTMLCanvasElement | null, markNeedsRender: () => void) {
    const moved = new Camera(canvas, markNeedsRender)
    moved.position = { ...camera.position }
    moved.scale = camera.zoom
    return moved
  }
  get __v_skip() {
    return true
  }
  get zoom() {
    return this.scale
  }
  /** Transforms Canvas coordinates to Container coordinates. The zoom is relative to the center of the canvas. */
  get matrix(): Matrix {
    const { x, y } = this.position
    const [halfWidth, halfHeight] = [(this.canvas?.offsetWidth ?? 0) / 2, (this.canvas?.offsetHeight ?? 0) / 2]
    return multiply(
      translation(halfWidth - x, halfHeight - y),
      scaling(this.scale),
      translation(-halfWidth, -halfHeight),
    )
  }
  get inverseMatrix() {
    return inverse(this.matrix)
  }
  /** Returns the view of a canvas, whose size is given in device pixels. */
  viewOn({ width, height }: Size): View {
    const pixelRatio = devicePixelRatio
    return { pixelRatio, camera: this.matrix, width: width / pixelRatio, height: height / pixelRatio }
  }
  applyCoordinateDeltaToPosition({ deltaX, deltaY }: { deltaX: number; deltaY: number }) {
    this.position = { x: this.position.x + deltaX, y: this.position.y + deltaY }
    this.markNeedsRender()
  }
  setZoom(zoom: number) {
    this.scale = Math.min(Math.max(zoom, MIN_ZOOM), MAX_ZOOM)
    this.markNeedsRender()
  }
  reset() {
    this.position = { x: 0, y: 0 }
    this.setZoom(1)
  }
}
