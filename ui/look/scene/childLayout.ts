import type * as P from '#protocol'
import { FlexAlignment } from '../values/kinds.ts'
import { unitToPixels } from '../values/units.ts'
import { layoutGrid } from './grid.ts'
import type { Size } from './view.ts'

/** Area that the layout gives a box, including its margins, relative to the parent's unscrolled content box. */
export interface Slot extends Size {
  x: number
  y: number
}

/** Returns a slot for each child, or null in a static layout, where children define their own positions. */
export function getLayout(
  kind: P.Look.DisplayKind | undefined,
  children: readonly Size[],
  content: Size,
): Slot[] | null {
  if (kind?.IsOfKind('Flex')) return layoutFlex(kind.value, children, content)
  if (kind?.IsOfKind('Grid')) return layoutGrid(kind.value, children, content)
  return null
}

/**
 * Lays out children in one row or column, without wrapping. They overflow only at the end, since no scrollbar reaches
 * beyond the start.
 */
function layoutFlex({ alignment, gap, orientation }: P.Look.Flex, children: readonly Size[], content: Size): Slot[] {
  const isColumn = orientation?.IsOfKind('Vertical') ?? false
  const [main, cross] = isColumn ? (['height', 'width'] as const) : (['width', 'height'] as const)
  const gapUnit = isColumn ? gap?.row : gap?.column
  const [along, across] = isColumn
    ? [alignment?.vertical, alignment?.horizontal]
    : [alignment?.horizontal, alignment?.vertical]
  const taken = children.reduce((sum, child) => sum + child[main], 0)
  const { start, step } = spread(
    along ? FlexAlignment[along.is] : FlexAlignment.Start,
    Math.max(content[main] - taken, 0),
    gapUnit ? unitToPixels(gapUnit, content[main]) : 0,
    children.length,
  )
  let next = start
  return children.map(child => {
    const length = across ? child[cross] : content[cross]
    const room = Math.max(content[cross] - length, 0)
    const aside = across?.IsOfKind('End') ? room : across?.IsOfKind('Center') ? room / 2 : 0
    const at = next
    next += child[main] + step
    return isColumn
      ? { x: aside, y: at, width: length, height: child.height }
      : { x: at, y: aside, width: child.width, height: length }
  })
}

/** Returns the offset of the first child and the space between children. `Between` and `Evenly` ignore the gap. */
function spread(alignment: FlexAlignment, free: number, gap: number, count: number) {
  const rest = Math.max(free - gap * (count - 1), 0)
  switch (alignment) {
    case FlexAlignment.Between:
      return { start: 0, step: count > 1 ? free / (count - 1) : 0 }
    case FlexAlignment.Center:
      return { start: rest / 2, step: gap }
    case FlexAlignment.End:
      return { start: rest, step: gap }
    case FlexAlignment.Evenly:
      return { start: free / (count + 1), step: free / (count + 1) }
    case FlexAlignment.Start:
      return { start: 0, step: gap }
  }
}
