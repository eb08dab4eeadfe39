import { inverse, type Matrix, type Point, transform } from './matrix.ts'

export enum CoordinateSpace {
  /** The page, as pointer events tell it. */
  Viewport,
  /** From the top left corner of what holds the canvases. */
  Container,
  /** The look itself, before the camera pans and zooms. */
  Canvas,
  /** Named, but nothing leads there. */
  Display,
}
export interface Coordinate extends Point {
  coordinateSpace: CoordinateSpace
}
interface CoordinateDelta {
  coordinateSpace: CoordinateSpace
  deltaX: number
  deltaY: number
}
export interface CoordinateConversionContext {
  camera: { readonly matrix: Matrix; readonly inverseMatrix: Matrix; readonly zoom: number }
  /** From Container to Viewport. */
  containerMatrix: Matrix
}

class CoordinateSpaceError extends Error {
  static fromSpaces(actual: CoordinateSpace, expected: CoordinateSpace, options?: ErrorOptions) {
    const [found, wanted] = [CoordinateSpace[actual], CoordinateSpace[expected]]
    return new CoordinateSpaceError(`Expected coordinate space to be ${wanted}, but was ${found}`, options)
  }
}

type Step = (context: CoordinateConversionContext, point: Coordinate) => Coordinate
const step =
  (from: CoordinateSpace, to: CoordinateSpace, matrixOf: (context: CoordinateConversionContext) => Matrix): Step =>
  (context, point) => {
    if (point.coordinateSpace !== from) throw CoordinateSpaceError.fromSpaces(point.coordinateSpace, from)
    return { coordinateSpace: to, ...transform(matrixOf(context), point) }
  }
const { Viewport, Container, Canvas } = CoordinateSpace
const viewportToContainer = step(Viewport, Container, ({ containerMatrix }) => inverse(containerMatrix))
const containerToViewport = step(Container, Viewport, ({ containerMatrix }) => containerMatrix)
const containerToCanvas = step(Container, Canvas, ({ camera }) => camera.inverseMatrix)
const canvasToContainer = step(Canvas, Container, ({ camera }) => camera.matrix)

const ORDER = [Viewport, Container, Canvas]
const INWARD = [viewportToContainer, containerToCanvas]
const OUTWARD = [containerToViewport, canvasToContainer]

export function convertCoordinate(context: CoordinateConversionContext, point: Coordinate, target: CoordinateSpace) {
  if (point.coordinateSpace === target) return point
  let at = ORDER.indexOf(point.coordinateSpace)
  const end = ORDER.indexOf(target)
  if (at < 0 || end < 0) {
    const [from, to] = [CoordinateSpace[point.coordinateSpace], CoordinateSpace[target]]
    throw new Error(`Unsupported conversion from ${from} to ${to}`)
  }
  let converted = point
  while (at < end) converted = INWARD[at++]!(context, converted)
  while (at > end) converted = OUTWARD[--at]!(context, converted)
  return converted
}

export function coordinateDelta(a: Coordinate, b: Coordinate): CoordinateDelta {
  if (a.coordinateSpace !== b.coordinateSpace)
    throw CoordinateSpaceError.fromSpaces(a.coordinateSpace, b.coordinateSpace)
  return { coordinateSpace: a.coordinateSpace, deltaX: a.x - b.x, deltaY: a.y - b.y }
}

export const pointerCoordinate = ({ clientX, clientY }: MouseEvent): Coordinate => ({
  coordinateSpace: Viewport,
  x: clientX,
  y: clientY,
})
