import type * as P from '#protocol'
import { FlexAlignment } from '../values/kinds.ts'
import { unitToPixels } from '../values/units.ts'
import { layoutGrid } from './grid.ts'
import type { Size } from './view.ts'

/** The room for a box, its margins included, from the corner of its parent's content before that scrolls. */
export interface Slot extends Size {
  x: number
  y: number
}

/** A slot for each box, or null where they stand at their own places. */
export function getLayout(
  kind: P.Look.DisplayKind | undefined,
  children: readonly Size[],
  content: Size,
): Slot[] | null {
  if (kind?.IsOfKind('Flex')) return layoutFlex(kind.value, children, content)
  if (kind?.IsOfKind('Grid')) return layoutGrid(kind.value, children, content)
  return null
}

/** One row or one column, never wrapped. What doesn't fit runs past its end: no scrollbar reaches beyond the start. */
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

/** Where the first box begins, and what lies between two. The gap counts only where boxes stand side by side. */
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
