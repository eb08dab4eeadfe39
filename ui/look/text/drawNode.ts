import { drawBoxNode } from './drawBox.ts'
import { drawTextNode } from './drawText.ts'
import type { LayoutNode } from './types.ts'

export type DrawingContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Paints a layout node. The gradient fills text whose background is clipped to its letters. */
export function drawNode(context: DrawingContext, node: LayoutNode, gradient: CanvasGradient | null = null) {
  if (node.type === 'text') drawTextNode(context, node, gradient)
  else drawBoxNode(context, node)
}
