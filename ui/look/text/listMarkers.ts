import { isInlineNode } from './inlineNodes.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import type { LayoutBox, StyledNode, TextStyle } from './types.ts'

const GAP = 0.15

function placeListMarker(measurer: TextMeasurer, box: LayoutBox, { listMarker: text, style: item }: StyledNode) {
  if (!text) return
  const isRightToLeft = item.direction === 'rtl'
  const isNumber = /\d/.test(text)
  const direction = isRightToLeft && isNumber ? 'rtl' : 'ltr'
  const style: TextStyle = { ...item, textDecorationLine: 'none', fontWeight: 400, fontStyle: 'normal', direction }
  const width = measurer.measureTextWidth(style, text)
  const gap = GAP * item.fontSize
  const left = isRightToLeft ? box.x + box.width + gap : box.x + item.borderLeftWidth + item.paddingLeft - width - gap
  const top = box.y + item.borderTopWidth + item.paddingTop
  const y = top + measurer.baselineOffset(item, measurer.lineHeightOf(item))
  const marker = { type: 'text', text, x: direction === 'rtl' ? left + width : left, y, width, style } as const
  // Don't modify the array itself, since it is cached for other widths.
  box.children = [marker, ...box.children]
}

/**
 * Adds list markers to a box and its descendants. The boxes of child blocks are in the order of the blocks, but with
 * other boxes between them.
 */
export function attachListMarkers(measurer: TextMeasurer, box: LayoutBox, node: StyledNode) {
  placeListMarker(measurer, box, node)
  let at = 0
  for (const child of node.children) {
    if (isInlineNode(child)) continue
    let found = box.children[at++]
    while (found && !(found.type === 'box' && found.tagName === child.tagName)) found = box.children[at++]
    if (!found) return
    if (found.type === 'box') attachListMarkers(measurer, found, child)
  }
}
