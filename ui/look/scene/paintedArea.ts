import type { LayoutNode, TextLayout } from '../text/types.ts'
import { horizontalScaleOf } from '../values/matrix.ts'
import { type Area, inflate, transformedBounds, translate, union } from './area.ts'
import { inputAreaOf } from './inputs/inputPath.ts'
import type { SceneNode } from './sceneNode.ts'
import { textLayoutOf } from './textLayout.ts'

const textAreas = new WeakMap<TextLayout, Area>()

/**
 * Returns the area that a text may paint on. Letters can extend beyond their line and, if they are too long, the box.
 */
function areaOfLayout(node: LayoutNode): Area {
  if (node.type === 'text') {
    const { x, y, width, style } = node
    const left = style.direction === 'rtl' ? x - width : x
    return inflate({ left, top: y, right: left + width, bottom: y }, style.fontSize * 1.5)
  }
  const { x, y, width, height, children } = node
  return children.map(areaOfLayout).reduce(union, { left: x, top: y, right: x + width, bottom: y + height })
}
function textAreaOf(layout: TextLayout) {
  let area = textAreas.get(layout)
  if (!area) textAreas.set(layout, (area = areaOfLayout(layout.layoutRoot)))
  return area
}

/** Returns the values that are compared to find out whether a box looks different. */
const repaintDependenciesOf = (node: SceneNode) => [
  node.worldMatrix,
  node.lastWidth,
  node.lastHeight,
  node.lastParentSize.width,
  node.lastParentSize.height,
  node.lastContentWidth,
  node.lastContentHeight,
  node.lastContentOffsetX,
  node.lastContentOffsetY,
  node.scrollX,
  node.scrollY,
  // Lengths of the scrollbar thumbs
  node.hasHorizontalScroll && node.totalChildrenWidth,
  node.hasVerticalScroll && node.totalChildrenHeight,
  node.children,
  node.inputState,
  node.animatedValues,
  node.svgPath,
  node.textHTML,
]
const areas = new WeakMap<SceneNode, { dependencies: unknown[]; area: Area }>()

/**
 * Returns the area that a box may paint on, in device pixels, without its children, which are clipped to the box. The
 * object stays the same until the box looks different.
 */
export function paintedAreaOf(node: SceneNode): Area {
  const dependencies = repaintDependenciesOf(node)
  let known = areas.get(node)
  if (!known?.dependencies.every((value, index) => value === dependencies[index])) {
    known = { dependencies, area: findPaintedArea(node) }
    areas.set(node, known)
  }
  return known.area
}

/** Must be called after a change of the box itself, whose colors and other styles `paintedAreaOf` doesn't compare. */
export const invalidatePaintedArea = (node: SceneNode) => areas.delete(node)

function findPaintedArea(node: SceneNode): Area {
  const { lastWidth, lastHeight, lastContentOffsetX, lastContentOffsetY, lastParentSize, worldMatrix } = node
  let area: Area = { left: 0, top: 0, right: lastWidth, bottom: lastHeight }
  const thickness = node.border.getThickness(lastParentSize)
  // At a sharp corner of a drawn shape, the stroke extends far beyond the outline.
  if (thickness) area = inflate(area, node.svgPath === null ? thickness : thickness * 5)
  const layout = textLayoutOf(node)
  if (layout) area = union(area, translate(textAreaOf(layout), lastContentOffsetX, lastContentOffsetY))
  const input = inputAreaOf(node)
  // Half of the frame's stroke is outside, and it is thicker with a higher pixel ratio.
  if (input) area = union(area, inflate(translate(input, lastContentOffsetX, lastContentOffsetY), 4))

  // Add a margin for antialiased edges.
  const seen = inflate(transformedBounds(worldMatrix, area), 1 + horizontalScaleOf(worldMatrix) / 2)
  const shadow = node.boxShadow.getShadow(lastParentSize)
  return shadow ? union(seen, inflate(translate(seen, shadow.offsetX, shadow.offsetY), shadow.blur * 1.5)) : seen
}
