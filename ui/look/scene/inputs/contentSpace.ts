import { inverse, type Point, transform } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'

/** Paints with the corner of the content box at 0, 0. The context stands in the box's own space. */
export function withNodeContentTransform(context: CanvasRenderingContext2D, node: SceneNode, draw: () => void) {
  context.save()
  try {
    context.translate(node.lastContentOffsetX, node.lastContentOffsetY)
    draw()
  } finally {
    context.restore()
  }
}

/** From a point of the container. */
export function pointerToContentPoint(node: SceneNode, { x, y }: Point, pixelRatio = devicePixelRatio): Point {
  const point = transform(inverse(node.worldMatrix), { x: x * pixelRatio, y: y * pixelRatio })
  return { x: point.x - node.lastContentOffsetX, y: point.y - node.lastContentOffsetY }
}
