/** Width of a column, in pixels. */
export const COLUMN_WIDTH = 150
/** Space between pictures, in pixels. */
const GAP = 8

/** Places pictures in as many columns as fit. Each picture is added to the shortest column. */
export function placeInColumns(heights: number[], width: number) {
  const count = Math.max(1, Math.floor((width + GAP) / (COLUMN_WIDTH + GAP)))
  const columns = Array<number>(count).fill(0)
  const places = heights.map(height => {
    const column = columns.indexOf(Math.min(...columns))
    const top = columns[column]!
    columns[column] = top + height + GAP
    return { left: column * (COLUMN_WIDTH + GAP), top }
  })
  return { places, width: count * (COLUMN_WIDTH + GAP) - GAP, height: Math.max(0, Math.max(...columns) - GAP) }
}
