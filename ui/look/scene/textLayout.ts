import type * as P from '#protocol'
import { textOf } from '../text/textOf.ts'
import type { SceneNode } from './sceneNode.ts'
import { textHTMLOf } from './textHTML.ts'

const known = new WeakMap<P.Look.Elements, string | null>()

/** Remembered until the box gets other elements. */
export function textHTMLOfNode({ display, element }: SceneNode) {
  const elements = display?.elements
  if (!elements) return null
  let html = known.get(elements)
  if (html === undefined) {
    html = elements.values.some(inner => !inner.IsOfKind('Display')) ? textHTMLOf(element) : null
    known.set(elements, html)
  }
  return html
}

/** The text of a box, unless there is none or no room for it. */
export function textLayoutOf(node: SceneNode) {
  const html = node.lastContentWidth > 0 && textHTMLOfNode(node)
  return html ? textOf(html, node.lastContentWidth) : null
}
