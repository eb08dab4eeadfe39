import { type Matrix, multiply, type Point, scaling } from '../values/matrix.ts'
import { getLayout, type Slot } from './childLayout.ts'
import { SCROLLBAR_WIDTH } from './inputs/measures.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import type { Size, View } from './view.ts'

/**
 * Minimum size and visible part of the root box, in pixels. It leaves space beside the scrollbars, so that the user can
 * always click the box to move it back.
 */
const MIN_VISIBLE_ROOT_SIZE = 2 * SCROLLBAR_WIDTH

/**
 * Layout constraints that a box gives its children. The object stays the same until a value changes, so that children
 * can tell by identity whether they need a new layout.
 */
export interface LayoutConstraints {
  size: Size
  /** Position of the scrolled content in the box. */
  x: number
  y: number
  slots: readonly Slot[] | null
}

/** Lays out all boxes: computes sizes only for those that changed, and world matrices only for those that moved. */
export function layoutScene(graph: SceneGraph, { pixelRatio, camera, width, height }: View) {
  const root = graph.nodeMap.get(graph.root ?? '')
  if (!root) return
  const outer = reuseMatrixIfEqual(root.lastOuterMatrix, multiply(scaling(pixelRatio), camera))
  layoutNode(
    graph,
    root,
    reuseIfEqual(root.lastConstraints, { size: { width, height }, x: 0, y: 0, slots: null }),
    0,
    outer,
  )
}

function layoutNode(graph: SceneGraph, node: SceneNode, constraints: LayoutConstraints, index: number, outer: Matrix) {
  const { lastWidth, lastHeight, lastLocalMatrix } = node
  if (node.isDirty || node.lastConstraints !== constraints) layoutBox(node, constraints, constraints.slots?.[index])
  if (node.lastLocalMatrix !== lastLocalMatrix || node.lastOuterMatrix !== outer) {
    node.lastOuterMatrix = outer
    node.worldMatrix = multiply(outer, node.lastLocalMatrix)
  }

  const children = node.getChildNodes(graph)
  const isResized = node.lastWidth !== lastWidth || node.lastHeight !== lastHeight
  if (node.isDirty || isResized || children.some(({ isDirty }) => isDirty)) layoutContent(node, children)
  node.scrollTo(node.scrollX, node.scrollY)
  node.childConstraints = reuseIfEqual(node.childConstraints, {
    ...node.childConstraints,
    x: node.lastContentOffsetX - node.scrollX,
    y: node.lastContentOffsetY - node.scrollY,
  })
  for (const [at, child] of children.entries()) layoutNode(graph, child, node.childConstraints, at, node.worldMatrix)
  node.isDirty = false
}

/** Returns the old constraints if the new ones are equal, so that their identity is kept. */
function reuseIfEqual(old: LayoutConstraints | null, constraints: LayoutConstraints) {
  const isAlike =
    old?.x === constraints.x &&
    old.y === constraints.y &&
    old.slots === constraints.slots &&
    old.size.width === constraints.size.width &&
    old.size.height === constraints.size.height
  return isAlike ? old : constraints
}

/** Returns the old matrix if the new one is equal, so that descendants can tell by identity that nothing moved. */
const reuseMatrixIfEqual = (old: Matrix | null, matrix: Matrix) =>
  old?.every((number, index) => number === matrix[index]) ? old : matrix

/** Computes the size and position of a box. Margins apply only to a box with a slot. */
function layoutBox(node: SceneNode, constraints: LayoutConstraints, slot: Slot | undefined) {
  let { width, height } = node.getDimensions(constraints.size, node.animatedValues)
  let { x, y } = node.getOffset(constraints.size)
  if (slot) {
    const margin = node.border.getMargin(slot, node.animatedValues)
    width = Math.max(slot.width - margin.left - margin.right, 0)
    height = Math.max(slot.height - margin.top - margin.bottom, 0)
    x = slot.x + margin.left
    y = slot.y + margin.top
  }
  if (node.parentNodeId === null) {
    width &&= Math.max(width, MIN_VISIBLE_ROOT_SIZE)
    height &&= Math.max(height, MIN_VISIBLE_ROOT_SIZE)
    x = Math.min(x, Math.max(constraints.size.width - MIN_VISIBLE_ROOT_SIZE, 0))
    y = Math.min(y, Math.max(constraints.size.height - MIN_VISIBLE_ROOT_SIZE, 0))
  }
  node.lastConstraints = constraints
  node.lastWidth = width
  node.lastHeight = height
  node.lastOffset = { x: constraints.x + x, y: constraints.y + y }
  node.lastLocalMatrix = reuseMatrixIfEqual(node.lastLocalMatrix, getLocalMatrix(node))
}

/** Returns the translation to the box's position, with a rotation around its center and a scale from its corner. */
function getLocalMatrix({ lastOffset, lastWidth, lastHeight, transformations, animatedValues }: SceneNode): Matrix {
  const { rotationInDegrees, scale } = transformations.getTransformations(animatedValues)
  const [middleX, middleY] = [lastWidth / 2, lastHeight / 2]
  const angle = (rotationInDegrees * Math.PI) / 180
  const [cos, sin] = rotationInDegrees ? [Math.cos(angle), Math.sin(angle)] : [1, 0]
  return [
    cos * scale,
    sin * scale,
    -sin * scale,
    cos * scale,
    lastOffset.x + middleX - cos * middleX + sin * middleY,
    lastOffset.y + middleY - sin * middleX - cos * middleY,
  ]
}

/**
 * Computes the content box, the children's slots and the scrollbars, each of which can make the other necessary. A
 * scrollbar, once needed, stays: it can replace a wide padding and so make everything fit, which would show and hide it
 * endlessly.
 */
function layoutContent(node: SceneNode, children: readonly SceneNode[]) {
  const { lastWidth, lastHeight } = node
  const padding = node.border.getPadding({ width: lastWidth, height: lastHeight }, node.animatedValues)
  node.lastContentOffsetX = padding.left
  node.lastContentOffsetY = padding.top
  node.hasVerticalScroll = node.hasHorizontalScroll = false
  for (;;) {
    const [right, bottom] = [
      node.hasVerticalScroll ? SCROLLBAR_WIDTH : padding.right,
      node.hasHorizontalScroll ? SCROLLBAR_WIDTH : padding.bottom,
    ]
    const size = {
      width: Math.max(lastWidth - padding.left - right, 0),
      height: Math.max(lastHeight - padding.top - bottom, 0),
    }
    const sizes = children.map(child => child.getDimensions(size))
    const slots = getLayout(node.display?.displayKind, sizes, size)
    const total = extentOf(slots ?? children.map(child => child.getOffset(size)), slots ?? sizes)
    if (!node.hasVerticalScroll && total.height > size.height + 0.5) node.hasVerticalScroll = true
    else if (!node.hasHorizontalScroll && total.width > size.width + 0.5) node.hasHorizontalScroll = true
    else {
      node.lastContentWidth = size.width
      node.lastContentHeight = size.height
      node.totalChildrenWidth = total.width
      node.totalChildrenHeight = total.height
      node.childConstraints = reuseIfEqual(node.childConstraints, { ...node.childConstraints, size, slots })
      return
    }
  }
}
function extentOf(corners: readonly Point[], sizes: readonly Size[]) {
  const extent = { width: 0, height: 0 }
  for (let index = 0; index < sizes.length; index++) {
    extent.width = Math.max(extent.width, corners[index]!.x + sizes[index]!.width)
    extent.height = Math.max(extent.height, corners[index]!.y + sizes[index]!.height)
  }
  return extent
}
