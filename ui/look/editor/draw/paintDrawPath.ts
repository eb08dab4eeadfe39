import type { Theming } from '../../scene/view.ts'
import { DRAW_POINT_RADIUS, mirrorPoint } from '../../values/geometry.ts'
import type { Point } from '../../values/matrix.ts'
import { contrastColorOf, strokeWithContrast } from '../outlines.ts'
import type { PathEntry, useDrawPath } from './drawPath.ts'

/** Radius of the circle around the first point, in Canvas coordinates. */
const TERMINAL_RADIUS = 10

export const isIntersectingTerminalPath = (point: Point, terminal: Point | null) =>
  !!terminal && Math.hypot(point.x - terminal.x, point.y - terminal.y) <= TERMINAL_RADIUS

interface Drawing {
  drawPath: Pick<ReturnType<typeof useDrawPath>, 'previewPath' | 'terminalPoint'>
  pointer: Point
  /** The corner whose line is being bent. */
  bent?: PathEntry
  zoom: number
}
/** Paints the unfinished shape in Canvas coordinates, with the same line width at every zoom. */
export function paintDrawPath(
  context: CanvasRenderingContext2D,
  { drawPath, pointer, bent, zoom }: Drawing,
  theming: Theming,
) {
  const { accentColor, darkMode } = theming
  function dot({ x, y }: Point, radius: number, color: string) {
    context.beginPath()
    context.arc(x, y, radius, 0, 2 * Math.PI)
    context.strokeStyle = contrastColorOf(theming)
    context.lineWidth = 2 / zoom
    context.stroke()
    context.fillStyle = color
    context.fill()
  }
  if (bent?.inPoint) {
    const controlPoint = mirrorPoint(bent.inPoint, bent.point)
    const color = darkMode ? 'white' : 'black'
    context.strokeStyle = color
    context.lineWidth = 2 / zoom
    context.beginPath()
    context.moveTo(bent.inPoint.x, bent.inPoint.y)
    context.lineTo(controlPoint.x, controlPoint.y)
    context.stroke()
    dot(controlPoint, DRAW_POINT_RADIUS / zoom, color)
  }
  const path = drawPath.previewPath.value
  if (path) strokeWithContrast(context, theming, 4 / zoom, () => context.stroke(path))
  dot(pointer, DRAW_POINT_RADIUS / zoom, accentColor)
  const terminal = drawPath.terminalPoint
  if (!terminal) return
  const isOver = isIntersectingTerminalPath(pointer, terminal)
  dot(terminal, TERMINAL_RADIUS, isOver ? 'white' : accentColor)
  if (isOver) strokeWithContrast(context, theming, 4, () => context.stroke())
}
