import type { LayoutBox, LayoutNode } from './types.ts'

const joined = new WeakMap<LayoutBox, LayoutNode[]>()
const TOLERANCE = 0.01

/** Words and blanks of one style beside each other are painted as one text. Justified blanks are too wide for that. */
export function joinTexts(box: LayoutBox) {
  if (box.style.textAlign === 'justify') return box.children
  let nodes = joined.get(box)
  if (nodes) return nodes
  nodes = []
  for (const child of box.children) {
    const last = nodes.at(-1)
    if (
      child.type === 'text' &&
      child.text !== '\t' &&
      last?.type === 'text' &&
      last.text !== '\t' &&
      last.style === child.style &&
      last.y === child.y &&
      child.style.direction !== 'rtl' &&
      Math.abs(last.x + last.width - child.x) < TOLERANCE
    )
      nodes[nodes.length - 1] = { ...last, text: last.text + child.text, width: last.width + child.width }
    else nodes.push(child)
  }
  joined.set(box, nodes)
  return nodes
}
