import { lookColorToCSS } from '../../kit/color/look/lookColor.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import type { Theming, View } from './view.ts'

export interface PaintOptions {
  graph: SceneGraph
  theming: Theming
  /** It shines through. */
  draggingNodeId: string | null
}

/** Paints a box with all that is in it, where it was placed. */
export function paint(context: CanvasRenderingContext2D, node: SceneNode, view: View, options: PaintOptions) {
  const background = node.display?.background
  context.save()
  context.setTransform(...node.worldMatrix)
  context.fillStyle = background?.IsOfKind('Solid') ? lookColorToCSS(background.value) : 'transparent'
  context.fillRect(0, 0, node.lastWidth, node.lastHeight)
  context.restore()
  for (const child of node.getChildNodes(options.graph)) paint(context, child, view, options)
}
