import { inverse, type Point, transform } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'

/** Draws with the origin at the corner of the content box. The context must be in the box's local space. */
export function withNodeContentTransform(context: CanvasRenderingContext2D, node: SceneNode, draw: () => void) {
  context.save()
  try {
    context.translate(node.lastContentOffsetX, node.lastContentOffsetY)
    draw()
  } finally {
    context.restore()
  }
}

/** Converts a point of the container to coordinates of the node's content box. */
export function pointerToContentPoint(node: SceneNode, { x, y }: Point, pixelRatio = devicePixelRatio): Point {
  const point = transform(inverse(node.worldMatrix), { x: x * pixelRatio, y: y * pixelRatio })
  return { x: point.x - node.lastContentOffsetX, y: point.y - node.lastContentOffsetY }
}
