import { snapToStep } from './geometry.ts'
import type { Point } from './matrix.ts'

/** A step of 0 would never get across the page. */
const sizeFrom = (given: unknown) => {
  const size = Number(given ?? Number.NaN)
  return Number.isNaN(size) ? 10 : Math.min(Math.max(size, 1), 100)
}

/** What boxes line up with. */
export class SnappingGrid {
  gridColumnSize = 10
  gridRowSize = 10
  usingGrid = true

  /** Throws for what isn't JSON. */
  static fromJSON(text: string) {
    const given: unknown = JSON.parse(text)
    const grid = new SnappingGrid()
    if (typeof given !== 'object' || !given) return grid
    const { gridColumnSize, gridRowSize, usingGrid } = given as Record<string, unknown>
    grid.gridColumnSize = sizeFrom(gridColumnSize)
    grid.gridRowSize = sizeFrom(gridRowSize)
    if (usingGrid !== undefined) grid.usingGrid = usingGrid === true
    return grid
  }
  toJSON() {
    const { gridColumnSize, gridRowSize, usingGrid } = this
    return JSON.stringify({ gridColumnSize, gridRowSize, usingGrid })
  }
  snapPointToGrid<Place extends Point>(point: Place, force = false): Place {
    if (!this.usingGrid && !force) return point
    return { ...point, x: snapToStep(point.x, this.gridColumnSize), y: snapToStep(point.y, this.gridRowSize) }
  }
}
