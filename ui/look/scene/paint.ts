import { drawNode } from '../text/drawNode.ts'
import type { Point } from '../values/matrix.ts'
import { type Area, doOverlap, intersection, transformedBounds, translate } from './area.ts'
import { drawInput } from './inputs/drawInput.ts'
import { inputPaintOptions } from './inputs/inputFrame.ts'
import { drawScrollbars } from './inputs/scrollbars.ts'
import { drawOpenList, openSelectsOf } from './inputs/select.ts'
import { isRectangle } from './outline.ts'
import { paintedAreaOf } from './paintedArea.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import { TRANSPARENT } from './style/nodeBackground.ts'
import { textLayoutOf } from './textLayout.ts'
import type { Theming, View } from './view.ts'

export interface PaintOptions {
  graph: SceneGraph
  theming: Theming
  /** The dragged box is painted with half of its opacity. */
  draggingNodeId: string | null
  /** Only this area is painted; in device pixels. */
  clip?: Area
  /** Offset at which the box is painted, in device pixels. */
  shift?: Point
}

/** Paints a box and its descendants where the last layout put them. Doesn't modify the nodes. */
export function paint(context: CanvasRenderingContext2D, node: SceneNode, view: View, options: PaintOptions) {
  const { x, y } = options.shift ?? { x: 0, y: 0 }
  const { width, height } = context.canvas
  const area = options.clip ?? { left: 0, top: 0, right: width, bottom: height }
  const [clip, all] = [translate(area, -x, -y), { ...options, view, shift: { x, y } }]
  withSavedState(context, () => paintNode(context, node, clip, all))
  // Without the root, only a dragged box is painted, and dragging closes all lists.
  if (node.parentNodeId === null)
    for (const select of openSelectsOf(options.graph))
      if (doOverlap(paintedAreaOf(select), clip))
        withSavedState(context, () => {
          applyNodeTransform(context, select, all)
          drawOpenList(context, select, select.inputState, inputPaintOptions(options.theming, view))
        })
}
type Options = PaintOptions & { view: View; shift: Point }

/** Restores the state of the context after `draw`, even if that throws. */
function withSavedState(context: CanvasRenderingContext2D, draw: () => void) {
  context.save()
  try {
    draw()
  } finally {
    context.restore()
  }
}

/** Switches the context to the local space and the opacity of the box. */
function applyNodeTransform(context: CanvasRenderingContext2D, node: SceneNode, { draggingNodeId, shift }: Options) {
  const [a, b, c, d, e, f] = node.worldMatrix
  context.setTransform(a, b, c, d, e + shift.x, f + shift.y)
  const { opacity } = node.transformations.getTransformations(node.animatedValues)
  context.globalAlpha = node.nodeId === draggingNodeId ? opacity / 2 : opacity
}

/**
 * Paints a box and its descendants. `paintedArea.ts` must include everything that is drawn beyond the edges of a box,
 * since that is otherwise clipped and not erased.
 */
function paintNode(context: CanvasRenderingContext2D, node: SceneNode, area: Area, options: Options) {
  if (!doOverlap(paintedAreaOf(node), area)) return
  applyNodeTransform(context, node, options)
  // The shadow applies to all parts of the box itself, but not to its children.
  if (node.display?.boxShadow)
    withSavedState(context, () => {
      node.boxShadow.applyBoxShadow(context, node.lastParentSize)
      paintBox(context, node, options)
    })
  else paintBox(context, node, options)

  if (node.children.length)
    withSavedState(context, () => {
      const { width, height } = node.scrollport
      context.beginPath()
      context.rect(0, 0, width, height)
      context.clip()
      const inner = intersection(
        area,
        transformedBounds(node.worldMatrix, { left: 0, top: 0, right: width, bottom: height }),
      )
      for (const child of node.getChildNodes(options.graph)) paintNode(context, child, inner, options)
    })
  if (node.hasVerticalScroll || node.hasHorizontalScroll) drawScrollbars(context, node, options.theming)
}

function paintBox(context: CanvasRenderingContext2D, node: SceneNode, { theming, view }: Options) {
  const size = { width: node.lastWidth, height: node.lastHeight }
  const fill = node.animatedValues?.backgroundColor ?? node.background.getBackground(context, size)
  if (fill !== TRANSPARENT) {
    context.fillStyle = fill
    if (isRectangle(node)) context.fillRect(0, 0, size.width, size.height)
    else context.fill(node.path)
  }
  if (node.border.getThickness(node.lastParentSize))
    node.border.applyBorder(context, node.path, size, node.lastParentSize)
  const text = textLayoutOf(node)
  if (text) {
    const { lastContentOffsetX: x, lastContentOffsetY: y } = node
    context.translate(x, y)
    drawNode(context, text.layoutRoot)
    context.translate(-x, -y)
  }
  if (node.inputState) drawInput(context, node, inputPaintOptions(theming, view))
}
