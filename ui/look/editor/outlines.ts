import type { Theming } from '../scene/view.ts'
import type { Matrix } from '../values/matrix.ts'
import type { Pill } from './handles.ts'

/** In CSS pixels, at every zoom. */
const LINE_WIDTH = 4

/** Lets something be drawn in device pixels, opaque and in the accent colour. */
export function drawOnScreen(context: CanvasRenderingContext2D, { accentColor }: Theming, draw: () => void) {
  context.save()
  context.resetTransform()
  context.globalAlpha = 1
  context.strokeStyle = accentColor
  context.lineWidth = LINE_WIDTH * devicePixelRatio
  draw()
  context.restore()
}

export function pathOnScreen(path: Path2D, [a, b, c, d, e, f]: Matrix) {
  const onScreen = new Path2D()
  onScreen.addPath(path, { a, b, c, d, e, f })
  return onScreen
}

export function strokeNodeOutline(
  context: CanvasRenderingContext2D,
  path: Path2D,
  worldMatrix: Matrix,
  theming: Theming,
) {
  drawOnScreen(context, theming, () => context.stroke(pathOnScreen(path, worldMatrix)))
}

/** To be called inside `drawOnScreen`. */
export function drawPill(context: CanvasRenderingContext2D, { from, to, radius }: Pill) {
  const angle = Math.atan2(to.y - from.y, to.x - from.x)
  context.beginPath()
  context.arc(to.x, to.y, radius, angle - Math.PI / 2, angle + Math.PI / 2)
  context.arc(from.x, from.y, radius, angle + Math.PI / 2, angle - Math.PI / 2)
  context.closePath()
  context.fillStyle = 'white'
  context.fill()
  context.stroke()
}
