import { snapToStep } from './geometry.ts'
import type { Point } from './matrix.ts'

/** Parses a grid size, limited to 1 to 100 pixels. With a size of 0, drawing the grid would never end. */
const sizeFrom = (given: unknown) => {
  const size = Number(given ?? Number.NaN)
  return Number.isNaN(size) ? 10 : Math.min(Math.max(size, 1), 100)
}

/** Grid that boxes snap to. */
export class SnappingGrid {
  gridColumnSize = 10
  gridRowSize = 10
  usingGrid = true

  /** Parses a stored grid. Throws if the text isn't valid JSON. */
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
