import { type Matrix, multiply, type Point, scaling } from '../values/matrix.ts'
import { getLayout, type Slot } from './childLayout.ts'
import { SCROLLBAR_WIDTH } from './inputs/measures.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'
import type { Size, View } from './view.ts'

/** So much of the look itself stays in sight beside its scrollbars, or nobody could click it to bring it back. */
const LEAST_OF_LOOK = 2 * SCROLLBAR_WIDTH

/**
 * What a box offers to its children. It stays the same object until something in it changes, so that a child sees at
 * once whether it has to be placed anew.
 */
export interface Room {
  size: Size
  /** Where the content begins in the box, scrolled. */
  x: number
  y: number
  slots: readonly Slot[] | null
}

/** Works out where every box stands: sizes only for what changed, and the way to the screen when the camera moved. */
export function place(graph: SceneGraph, { pixelRatio, camera, width, height }: View) {
  const root = graph.nodeMap.get(graph.root ?? '')
  if (!root) return
  const outer = keepMatrix(root.lastOuterMatrix, multiply(scaling(pixelRatio), camera))
  placeNode(graph, root, keep(root.lastRoom, { size: { width, height }, x: 0, y: 0, slots: null }), 0, outer)
}

function placeNode(graph: SceneGraph, node: SceneNode, room: Room, index: number, outer: Matrix) {
  const { lastWidth, lastHeight, lastLocalMatrix } = node
  if (node.isDirty || node.lastRoom !== room) placeBox(node, room, room.slots?.[index])
  if (node.lastLocalMatrix !== lastLocalMatrix || node.lastOuterMatrix !== outer) {
    node.lastOuterMatrix = outer
    node.worldMatrix = multiply(outer, node.lastLocalMatrix)
  }

  const children = node.getChildNodes(graph)
  const isResized = node.lastWidth !== lastWidth || node.lastHeight !== lastHeight
  if (node.isDirty || isResized || children.some(({ isDirty }) => isDirty)) placeContent(node, children)
  node.scrollTo(node.scrollX, node.scrollY)
  node.room = keep(node.room, {
    ...node.room,
    x: node.lastContentOffsetX - node.scrollX,
    y: node.lastContentOffsetY - node.scrollY,
  })
  for (const [at, child] of children.entries()) placeNode(graph, child, node.room, at, node.worldMatrix)
  node.isDirty = false
}

/** The old room, if the new one is like it. */
function keep(old: Room | null, room: Room) {
  const isAlike =
    old?.x === room.x &&
    old.y === room.y &&
    old.slots === room.slots &&
    old.size.width === room.size.width &&
    old.size.height === room.size.height
  return isAlike ? old : room
}

/** By a matrix that is still the same, all that follows sees that nothing moved. */
const keepMatrix = (old: Matrix | null, matrix: Matrix) =>
  old?.every((number, index) => number === matrix[index]) ? old : matrix

/** Margins count only for a box that got a slot. */
function placeBox(node: SceneNode, room: Room, slot: Slot | undefined) {
  let { width, height } = node.getDimensions(room.size, node.animatedValues)
  let { x, y } = node.getOffset(room.size)
  if (slot) {
    const margin = node.border.getMargin(slot, node.animatedValues)
    width = Math.max(slot.width - margin.left - margin.right, 0)
    height = Math.max(slot.height - margin.top - margin.bottom, 0)
    x = slot.x + margin.left
    y = slot.y + margin.top
  }
  if (node.parentNodeId === null) {
    width &&= Math.max(width, LEAST_OF_LOOK)
    height &&= Math.max(height, LEAST_OF_LOOK)
    x = Math.min(x, Math.max(room.size.width - LEAST_OF_LOOK, 0))
    y = Math.min(y, Math.max(room.size.height - LEAST_OF_LOOK, 0))
  }
  node.lastRoom = room
  node.lastWidth = width
  node.lastHeight = height
  node.lastOffset = { x: room.x + x, y: room.y + y }
  node.lastLocalMatrix = keepMatrix(node.lastLocalMatrix, getLocalMatrix(node))
}

/** Moved to its place, turned about its middle and enlarged from its corner. */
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
 * The content box, its children's slots and the scrollbars, each of which can make the other necessary. One that was
 * needed stays: it can make so much room that nothing runs over any more, and would come and go for ever.
 */
function placeContent(node: SceneNode, children: readonly SceneNode[]) {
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
      node.room = keep(node.room, { ...node.room, size, slots })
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
