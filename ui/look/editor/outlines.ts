import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { listPathOf, openSelectsOf } from '../scene/inputs/select.ts'
import type { SceneGraph } from '../scene/sceneGraph.ts'
import type { Theming } from '../scene/view.ts'
import { type Matrix, multiply, translation } from '../values/matrix.ts'
import type { HandleShape } from './handles.ts'

/** Line widths in CSS pixels, which are the same at every zoom. */
const LINE_WIDTH = 4
const CONTRAST_WIDTH = 1

/** Returns the color around all marks: black or white, so that they are visible on a background in the accent color. */
export const contrastColorOf = ({ accentColor }: Theming) =>
  ColorUtil.readableColorIsBlack(accentColor) ? 'black' : 'white'

/** Strokes in the accent color between two contrasting lines. The width is in the context's coordinates. */
export function strokeWithContrast(
  context: CanvasRenderingContext2D,
  theming: Theming,
  width: number,
  stroke: () => void,
) {
  context.strokeStyle = contrastColorOf(theming)
  context.lineWidth = (width * (LINE_WIDTH + 2 * CONTRAST_WIDTH)) / LINE_WIDTH
  stroke()
  context.strokeStyle = theming.accentColor
  context.lineWidth = width
  stroke()
}

/** Calls `draw` twice, for the contrasting color and the accent color, with an opaque context in device pixels. */
export function drawOnScreen(context: CanvasRenderingContext2D, theming: Theming, draw: () => void) {
  context.save()
  context.resetTransform()
  context.globalAlpha = 1
  strokeWithContrast(context, theming, LINE_WIDTH * devicePixelRatio, draw)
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
  const onScreen = pathOnScreen(path, worldMatrix)
  drawOnScreen(context, theming, () => context.stroke(onScreen))
}

/** Calls `draw` with a context that excludes open lists, since these are above everything else. */
export function drawOutsideOpenLists(context: CanvasRenderingContext2D, sceneGraph: SceneGraph, draw: () => void) {
  context.save()
  context.resetTransform()
  for (const node of openSelectsOf(sceneGraph)) {
    const matrix = multiply(node.worldMatrix, translation(node.lastContentOffsetX, node.lastContentOffsetY))
    const around = pathOnScreen(listPathOf(node, node.inputState), matrix)
    around.rect(0, 0, context.canvas.width, context.canvas.height)
    context.clip(around, 'evenodd')
  }
  draw()
  context.restore()
}

/** Draws a handle. Must be called inside `drawOnScreen`. */
export function drawHandle(context: CanvasRenderingContext2D, { from, to, radius }: HandleShape) {
  const angle = Math.atan2(to.y - from.y, to.x - from.x)
  context.beginPath()
  context.arc(to.x, to.y, radius, angle - Math.PI / 2, angle + Math.PI / 2)
  context.arc(from.x, from.y, radius, angle + Math.PI / 2, angle - Math.PI / 2)
  context.closePath()
  context.fillStyle = 'white'
  context.fill()
  context.stroke()
}
