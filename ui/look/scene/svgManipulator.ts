import { SVGPathData } from 'svg-pathdata'
import { LocatedError } from '#client/util/errors.ts'

interface Bounds {
  minX: number
  maxX: number
  minY: number
  maxY: number
}
/** Rounds to an integer, and turns −0 into 0. */
const whole = (number: number) => Math.round(number) || 0

function assertSVGPath(path: SVGPathData | null | undefined): asserts path is SVGPathData {
  if (!path) throw new LocatedError('SVGManipulator', 'No path set.')
}

/** Parses and transforms the SVG path of a drawn shape. */
export class SVGManipulator {
  private pathData: SVGPathData | null = null
  private boundingRect = { height: 0, width: 0, x: 0, y: 0 }

  /** Throws if the text isn't a valid path. */
  constructor(path: string) {
    this.setPath(path)
  }
  setPath(path: string) {
    this.pathData = new SVGPathData(path).toAbs()
    this.boundingRect = this.calculateBoundingRect(this.pathData)
  }
  /** Returns the bounding box, rounded to whole pixels. */
  bounds() {
    return { ...this.boundingRect }
  }
  static boundsToBoundingRect({ maxX, maxY, minX, minY }: Bounds) {
    return { height: whole(maxY - minY), width: whole(maxX - minX), x: whole(minX), y: whole(minY) }
  }
  private calculateBoundingRect(path: SVGPathData) {
    return SVGManipulator.boundsToBoundingRect(path.getBounds())
  }
  getCommands() {
    return this.pathData?.commands ?? []
  }
  applyTransformation(transform: (path: SVGPathData) => void) {
    assertSVGPath(this.pathData)
    transform(this.pathData)
    this.boundingRect = this.calculateBoundingRect(this.pathData)
    return this
  }
  scale(x: number, y = x) {
    return this.applyTransformation(path => path.scale(x, y))
  }
  translate(x: number, y: number) {
    return this.applyTransformation(path => path.translate(x, y))
  }
  build() {
    assertSVGPath(this.pathData)
    return this.pathData.encode()
  }
}
