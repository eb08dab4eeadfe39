import { SVGPathData } from 'svg-pathdata'
import type { SceneNode } from './sceneNode.ts'

/** A drawn shape as it was drawn: reading its text takes longer than painting it. */
interface Shape {
  text: string
  path: Path2D
  width: number
  height: number
}
const shapes = new WeakMap<SceneNode, Shape>()

function shapeOf(node: SceneNode, text: string) {
  let shape = shapes.get(node)
  if (shape?.text !== text) {
    const { maxX, maxY } = new SVGPathData(text).toAbs().getBounds()
    shape = { text, path: new Path2D(text), width: maxX, height: maxY }
    shapes.set(node, shape)
  }
  return shape
}

const radiusOf = (node: SceneNode) => node.cornerCurvature.getRadius(node.lastParentSize, node.animatedValues)

/** Most boxes are plain rectangles, which are painted faster than any other outline. */
export const isRectangle = (node: SceneNode) => node.svgPath === null && radiusOf(node).every(radius => !radius)

/** The outline of a box in its own space. A drawn shape fills the box, whatever size that got since. */
export function outlineOf(node: SceneNode) {
  const outline = new Path2D()
  const { lastWidth, lastHeight, svgPath } = node
  if (svgPath === null) {
    outline.roundRect(0, 0, lastWidth, lastHeight, radiusOf(node))
    return outline
  }
  const { path, width, height } = shapeOf(node, svgPath)
  // A straight line has no size to stretch.
  outline.addPath(path, { a: width > 0 ? lastWidth / width : 1, d: height > 0 ? lastHeight / height : 1 })
  return outline
}
