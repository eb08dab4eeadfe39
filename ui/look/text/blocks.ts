import { hasOnlyInlineChildren, isInlineNode } from './inlineNodes.ts'
import { layoutInlineContent } from './inlineContent.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import type { LayoutBox, LayoutNode, StyledNode } from './types.ts'

/** Position and width available for content. */
interface Place {
  x: number
  y: number
  width: number
}
interface Content {
  nodes: LayoutNode[]
  height: number
  /** Bottom margin of the last child. Not part of `height`: it collapses with the parent's own bottom margin. */
  passingMargin?: number
}

/** List styles with a bullet. Browsers may give their items a greater line height. */
const BULLET_LIST_STYLES: ReadonlySet<string> = new Set(['disc', 'circle', 'square'])
const LISTS: ReadonlySet<string> = new Set(['li', 'ul', 'ol', 'dd', 'dt'])

export function collapseMargins(a: number, b: number) {
  if (a >= 0 && b >= 0) return Math.max(a, b)
  return a < 0 && b < 0 ? Math.min(a, b) : a + b
}

/** Lays out a block. `x` and `availableWidth` include its horizontal margins, while `y` is the top of its border. */
export function layoutBlock(measurer: TextMeasurer, node: StyledNode, x: number, y: number, availableWidth: number) {
  const { style, tagName } = node
  const left = style.borderLeftWidth + style.paddingLeft
  const right = style.borderRightWidth + style.paddingRight
  const top = style.borderTopWidth + style.paddingTop
  const bottom = style.borderBottomWidth + style.paddingBottom
  const width = style.width > 0 ? style.width : availableWidth - style.marginLeft - style.marginRight
  const boxX = x + style.marginLeft
  const place: Place = { x: boxX + left, y: y + top, width: Math.max(width - left - right, 0) }

  const { nodes, height: contentHeight, passingMargin = 0 } = layoutContent(measurer, node, place)
  const isContainer = style.display === 'flex' || style.display === 'table'
  const height = Math.max(top + contentHeight + bottom, isContainer ? 0 : style.minHeight)
  const box: LayoutBox = { type: 'box', style, x: boxX, y, width, height, tagName, children: nodes }
  if (node.listMarker) box.listMarker = node.listMarker
  return {
    box,
    height,
    marginBottomOut: passingMargin > 0 ? Math.max(style.marginBottom, passingMargin) : style.marginBottom,
  }
}

function layoutContent(measurer: TextMeasurer, node: StyledNode, place: Place): Content {
  const { style, children } = node
  if (style.display === 'flex') return layoutFlexBox(measurer, node, place)
  if (style.display === 'table') return layoutTable(measurer, node, place)
  if (!children.length) return { nodes: [], height: 0 }
  if (hasOnlyInlineChildren(node)) return layoutLines(measurer, node, children, place)
  return layoutFlow(measurer, node, place)
}
function layoutLines(
  measurer: TextMeasurer,
  { style, tagName }: StyledNode,
  children: StyledNode[],
  { x, y, width }: Place,
) {
  const isBulletItem = tagName === 'li' && BULLET_LIST_STYLES.has(style.listStyleType)
  return layoutInlineContent(measurer, style, children, x, y, width, isBulletItem)
}

/** Stacks blocks, and lays out the inline content between them in lines. */
function layoutFlow(measurer: TextMeasurer, node: StyledNode, place: Place): Content {
  const { style, tagName, children } = node
  const isList = LISTS.has(tagName)
  const keepsFirstMargin = !isList || style.paddingTop > 0 || style.borderTopWidth > 0
  const keepsLastMargin = !isList || style.paddingBottom > 0 || style.borderBottomWidth > 0
  const nodes: LayoutNode[] = []
  let cursor = place.y
  let margin = 0
  for (let at = 0; at < children.length;) {
    const child = children[at]!
    if (isInlineNode(child)) {
      let end = at + 1
      while (end < children.length && isInlineNode(children[end]!)) end++
      cursor += Math.max(margin, 0)
      margin = 0
      const lines = layoutLines(measurer, node, children.slice(at, end), { ...place, y: cursor })
      for (const line of lines.nodes) nodes.push(line)
      cursor += lines.height
      at = end
      continue
    }
    if (at || keepsFirstMargin) cursor += collapseMargins(margin, child.style.marginTop)
    const { box, height, marginBottomOut } = layoutBlock(measurer, child, place.x, cursor, place.width)
    nodes.push(box)
    cursor += height
    margin = marginBottomOut
    at++
  }
  const height = cursor - place.y
  return keepsLastMargin ? { nodes, height: height + Math.max(margin, 0) } : { nodes, height, passingMargin: margin }
}

const ROW_GROUPS: ReadonlySet<string> = new Set(['thead', 'tbody', 'tfoot'])
const childrenOf = ({ children }: StyledNode, ...tags: string[]) =>
  children.filter(({ tagName }) => tags.includes(tagName))

/** Lays out a table. All columns have the same width, and all cells of a row the same height. */
function layoutTable(measurer: TextMeasurer, table: StyledNode, { x, y, width }: Place): Content {
  const rows = table.children
    .flatMap(child => (ROW_GROUPS.has(child.tagName) ? childrenOf(child, 'tr') : child.tagName === 'tr' ? [child] : []))
    .map(row => childrenOf(row, 'td', 'th'))
  const columnWidth = width / Math.max(...rows.map(cells => cells.length), 1)
  const nodes: LayoutNode[] = []
  let cursor = y
  for (const cells of rows) {
    const boxes = cells.map((cell, at) => layoutBlock(measurer, cell, x + at * columnWidth, cursor, columnWidth).box)
    const height = Math.max(...boxes.map(box => box.height), 0)
    for (const box of boxes) {
      box.height = height
      nodes.push(box)
    }
    cursor += height
  }
  return { nodes, height: cursor - y }
}

/** Lays out a flex container. Text nodes between the items take up space, but aren't shown. */
function layoutFlexBox(measurer: TextMeasurer, { style, children }: StyledNode, { x, y, width }: Place): Content {
  const { gap, flexDirection } = style
  const items = children.filter(({ tagName, textContent }) => tagName !== '#text' || textContent?.trim())
  const boxes = items.filter(({ tagName }) => tagName !== '#text')
  const nodes: LayoutNode[] = []
  if (flexDirection && flexDirection !== 'row') {
    let bottom = y
    for (const item of boxes) {
      const { box, height } = layoutBlock(measurer, item, x, nodes.length ? bottom + gap : bottom, width)
      nodes.push(box)
      bottom = box.y + height
    }
    return { nodes, height: bottom - y }
  }
  const shares = items.reduce((sum, item) => sum + item.style.flexGrow, 0)
  const unit = (width - gap * (items.length - 1)) / (shares || items.length)
  let pen = x
  let tallest = 0
  for (const item of boxes) {
    const itemWidth = unit * (shares ? item.style.flexGrow : 1)
    const { box, height } = layoutBlock(measurer, item, pen, y, itemWidth)
    nodes.push(box)
    tallest = Math.max(tallest, height)
    pen += itemWidth + gap
  }
  return { nodes, height: tallest }
}
