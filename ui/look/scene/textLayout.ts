import { textOf } from '../text/textOf.ts'
import type { SceneNode } from './sceneNode.ts'

/** Returns the text layout of a box, or null without text or space for it. */
export function textLayoutOf(node: SceneNode) {
  const html = node.lastContentWidth > 0 && node.textHTML
  return html ? textOf(html, node.lastContentWidth) : null
}
