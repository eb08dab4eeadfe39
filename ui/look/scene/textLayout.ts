import { cachedTextLayout } from '../text/cachedTextLayout.ts'
import type { SceneNode } from './sceneNode.ts'

/** Returns the text layout of a box, or null without text or space for it. */
export function textLayoutOf(node: SceneNode) {
  const html = node.lastContentWidth > 0 && node.textHTML
  return html ? cachedTextLayout(html, node.lastContentWidth) : null
}
