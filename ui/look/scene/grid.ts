import type * as P from '#protocol'
import { unitToPixels } from '../values/units.ts'
import type { Slot } from './childLayout.ts'
import type { SceneNode } from './sceneNode.ts'
import type { Size } from './view.ts'

type Track = P.Look.GridDimension

/** Returns the length of a track in pixels, or null for automatic and fractional tracks. */
function lengthOf(track: Track, available: number) {
  const fixed = track.IsOfKind('Unit') || track.IsOfKind('AutoFill') || track.IsOfKind('AutoFit')
  return fixed ? unitToPixels(track.value as P.Look.Unit, available) : null
}
const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** Repeats the first auto-fill or auto-fit track as often as it fits; auto-fit tracks only up to the limit. */
export function expandAutoTracks(tracks: readonly Track[], available: number, gap: number, limit: number) {
  const at = tracks.findIndex(track => track.IsOfKind('AutoFill') || track.IsOfKind('AutoFit'))
  const repeated = tracks[at]
  if (!repeated) return tracks
  const others = tracks.toSpliced(at, 1)
  const taken = sum(others.map(track => gap + (track.IsOfKind('Unit') ? lengthOf(track, available)! : 0)))
  const step = lengthOf(repeated, available)! + gap
  const fitting = step > 0 ? Math.max(Math.floor((available + gap - taken) / step), 1) : 1
  const count = repeated.IsOfKind('AutoFit') ? Math.min(fitting, limit) : fitting
  return tracks.toSpliced(at, 1, ...Array<Track>(count).fill(repeated))
}

export function resolveTrackSizes(
  tracks: readonly Track[],
  available: number,
  gap: number,
  automaticSizes: readonly number[],
) {
  const shares = tracks.map(track => (track.IsOfKind('Fraction') ? track.value.value : 0))
  const sizes = tracks.map(
    (track, index) => lengthOf(track, available) ?? (track.IsOfKind('Auto') ? (automaticSizes[index] ?? 0) : 0),
  )
  const free = Math.max(available - gap * (tracks.length - 1) - sum(sizes), 0)
  const allShares = sum(shares)
  return sizes.map((size, index) => (shares[index] ? (shares[index] * free) / allShares : size))
}

/** Returns the start position of each track. */
export function trackOffsets(sizes: readonly number[], gap: number) {
  let next = 0
  return sizes.map(size => {
    const start = next
    next += size + gap
    return start
  })
}

/** Resolves the gaps and tracks of a grid with `count` boxes. The default is one column and rows of equal height. */
function tracksOf({ columns, rows, gap }: P.Look.Grid, { width, height }: Size, count: number) {
  const columnGap = gap?.column ? unitToPixels(gap.column, width) : 0
  const rowGap = gap?.row ? unitToPixels(gap.row, height) : 0
  const columnTracks = columns && expandAutoTracks(columns.values, width, columnGap, count)
  const columnCount = columnTracks?.length || 1
  const rowCount = Math.ceil(count / columnCount)
  const rowTracks = rows && expandAutoTracks(rows.values, height, rowGap, rowCount)
  return { columnGap, rowGap, columnTracks, rowTracks, columnCount, rowCount }
}

/** Returns a cell for each child, row by row. */
export function layoutGrid(grid: P.Look.Grid, children: readonly Size[], content: Size): Slot[] {
  if (!children.length) return []
  const { columnGap, rowGap, columnTracks, rowTracks, columnCount, rowCount } = tracksOf(grid, content, children.length)
  const widest = Array<number>(columnCount).fill(0)
  const highest = Array<number>(rowCount).fill(0)
  for (const [index, { width, height }] of children.entries()) {
    const [column, row] = [index % columnCount, Math.floor(index / columnCount)]
    widest[column] = Math.max(widest[column]!, width)
    highest[row] = Math.max(highest[row]!, height)
  }
  const equalHeight = Math.max((content.height - rowGap * (rowCount - 1)) / rowCount, 0)
  const widths = columnTracks ? resolveTrackSizes(columnTracks, content.width, columnGap, widest) : [content.width]
  const heights = rowTracks
    ? resolveTrackSizes(rowTracks, content.height, rowGap, highest)
    : Array<number>(rowCount).fill(equalHeight)
  const [lefts, tops] = [trackOffsets(widths, columnGap), trackOffsets(heights, rowGap)]
  return children.map((_, index) => {
    const [column, row] = [index % columnCount, Math.floor(index / columnCount)]
    return { x: lefts[column] ?? 0, y: tops[row] ?? 0, width: widths[column] ?? 0, height: heights[row] ?? 0 }
  })
}

/** Returns which sides of a grid item can be resized: only those along automatic tracks. */
export function getGridResizePermission(node: SceneNode, childIndex: number) {
  const kind = node.display?.displayKind
  if (!kind?.IsOfKind('Grid')) return { canResizeWidth: false, canResizeHeight: false }
  const content = { width: node.lastContentWidth, height: node.lastContentHeight }
  const { columnTracks, rowTracks, columnCount } = tracksOf(kind.value, content, node.children.length)
  return {
    canResizeWidth: columnTracks?.[childIndex % columnCount]?.IsOfKind('Auto') ?? false,
    canResizeHeight: rowTracks?.[Math.floor(childIndex / columnCount)]?.IsOfKind('Auto') ?? false,
  }
}
