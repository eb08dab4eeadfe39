import { SVGPathData } from 'svg-pathdata'
import type { SceneNode } from './sceneNode.ts'

/** Parsed path of a drawn shape. It is cached, since parsing takes longer than painting. */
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

/** Whether the box is a plain rectangle, like most boxes. Rectangles are painted faster than paths. */
export const isRectangle = (node: SceneNode) => node.svgPath === null && radiusOf(node).every(radius => !radius)

/** Returns the outline of a box in its local space. A drawn shape is stretched to the size of the box. */
export function outlineOf(node: SceneNode) {
  const outline = new Path2D()
  const { lastWidth, lastHeight, svgPath } = node
  if (svgPath === null) {
    outline.roundRect(0, 0, lastWidth, lastHeight, radiusOf(node))
    return outline
  }
  const { path, width, height } = shapeOf(node, svgPath)
  // A straight line has a width or height of 0, which can't be scaled.
  outline.addPath(path, { a: width > 0 ? lastWidth / width : 1, d: height > 0 ? lastHeight / height : 1 })
  return outline
}
