import { textOf } from '../text/textOf.ts'
import type { SceneNode } from './sceneNode.ts'

/** The text of a box, unless there is none or no room for it. */
export function textLayoutOf(node: SceneNode) {
  const html = node.lastContentWidth > 0 && node.textHTML
  return html ? textOf(html, node.lastContentWidth) : null
}
