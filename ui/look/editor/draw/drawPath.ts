import { shallowRef } from 'vue'
import type { Point } from '../../values/matrix.ts'

/** A corner of a drawn shape, with the control points of the lines before and after it, in Canvas coordinates. */
export interface PathEntry {
  point: Point
  inPoint?: Point
  outPoint?: Point
}

export function convertPointsToSVGPath(entries: readonly PathEntry[]) {
  const text = ({ x, y }: Point) => `${x} ${y}`
  return entries
    .map(({ point, inPoint }, index) => {
      const previous = entries[index - 1]
      if (!previous) return `M ${text(point)}`
      if (!previous.outPoint && !inPoint) return `L ${text(point)}`
      return `C ${text(previous.outPoint ?? previous.point)}, ${text(inPoint ?? point)}, ${text(point)}`
    })
    .join(' ')
}

/** The shape that is being drawn with the Draw tool. */
export function useDrawPath() {
  let pointEntries: PathEntry[] = []
  const previewPath = shallowRef<Path2D | null>(null)
  const setPreview = (entries: PathEntry[]) => (previewPath.value = new Path2D(convertPointsToSVGPath(entries)))

  function reset() {
    pointEntries = []
    previewPath.value = null
  }
  return {
    previewPath,
    reset,
    get pointEntries(): readonly PathEntry[] {
      return pointEntries
    },
    /** The first point, where a click closes the shape; null with fewer than two points. */
    get terminalPoint() {
      return pointEntries.length < 2 ? null : pointEntries[0]!.point
    },
    addPoint(point: Point) {
      if (pointEntries.some(entry => entry.point.x === point.x && entry.point.y === point.y))
        console.warn('Duplicate point detected.')
      else pointEntries.push({ point })
    },
    /** A negative index counts from the end. */
    updatePoint(index: number, fields: Partial<PathEntry>) {
      const entry = pointEntries.at(index)
      if (entry) Object.assign(entry, fields)
      else console.warn(`Drawing point at index ${index} not found.`)
    },
    updatePreviewPath: () => setPreview(pointEntries),
    previewPathWithPoint: (point: Point) => setPreview([...pointEntries, { point }]),
    /** Converts all points, returns the closed shape, and resets the path. */
    finishPath(convert: (point: Point) => Point) {
      const converted = pointEntries.map(({ point, inPoint, outPoint }) => ({
        point: convert(point),
        inPoint: inPoint && convert(inPoint),
        outPoint: outPoint && convert(outPoint),
      }))
      reset()
      return `${convertPointsToSVGPath(converted)} Z`
    },
  }
}
