import { inverse, type Matrix, type Point, transform } from './matrix.ts'

export enum CoordinateSpace {
  /** The page's viewport, as in `clientX` and `clientY` of pointer events. */
  Viewport,
  /** Relative to the top left corner of the element that contains the canvases. */
  Container,
  /** Coordinates of the look, before the camera's pan and zoom. */
  Canvas,
  /** Declared, but no conversion supports it. */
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
  /** Transforms Container coordinates to Viewport coordinates. */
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
