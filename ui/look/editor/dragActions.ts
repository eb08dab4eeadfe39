import { getGridResizePermission } from '../scene/grid.ts'
import type { SceneNode } from '../scene/sceneNode.ts'
import { NodeDisplayKind, ResizeHandle } from '../values/kinds.ts'
import type { Rendering } from './context.ts'
import { toDevicePoint } from './gestures/boxGesture.ts'
import { isOnHandle, resizeHandlesOf, type ResizePermission, rotationHandleOf } from './handles.ts'
import type { ManipulationSurface } from './tools.ts'

/** Additional distance at which touch input still hits a handle, in CSS pixels. */
const FINGER_REACH = 8

/** The part of a selected box that the pointer can drag, and what that does. */
export type DragAction = { node: SceneNode } & ({ kind: 'resize'; handle: ResizeHandle } | { kind: 'rotate' | 'move' })

const CURSORS: Record<ResizeHandle, string> = {
  [ResizeHandle.BottomLeft]: 'nesw-resize',
  [ResizeHandle.TopRight]: 'nesw-resize',
  [ResizeHandle.TopLeft]: 'nwse-resize',
  [ResizeHandle.BottomRight]: 'nwse-resize',
  [ResizeHandle.Top]: 'ns-resize',
  [ResizeHandle.Bottom]: 'ns-resize',
  [ResizeHandle.Left]: 'ew-resize',
  [ResizeHandle.Right]: 'ew-resize',
}
export function cursorOf(dragAction: DragAction | null) {
  if (dragAction?.kind === 'resize') return CURSORS[dragAction.handle]
  return dragAction ? { rotate: 'grab', move: 'move' }[dragAction.kind] : 'initial'
}

const NO_RESIZING: ResizePermission = { canResizeWidth: false, canResizeHeight: false }
/**
 * Returns how a box can be changed. Only a single selected box can be moved and resized, if the parent's layout allows
 * it.
 */
export function permissionsOf({ selectedNodes, getNode }: Rendering, node: SceneNode) {
  const parent = selectedNodes.value.length === 1 ? getNode(node.parentNodeId) : null
  const canMove = parent?.displayKind === NodeDisplayKind.Static
  if (parent?.displayKind === NodeDisplayKind.Grid) {
    const index = parent.children.indexOf(node.nodeId)
    return { canMove, ...(index < 0 ? NO_RESIZING : getGridResizePermission(parent, index)) }
  }
  return { canMove, canResizeWidth: canMove, canResizeHeight: canMove }
}

/**
 * Returns what the pointer can drag. Must be called for each event, since boxes can move under a resting pointer and
 * touch input never hovers.
 */
export function dragActionAt(
  rendering: Rendering,
  hitAt: ManipulationSurface['hitAt'],
  event: PointerEvent,
): DragAction | null {
  const point = toDevicePoint(rendering, event)
  const reach = event.pointerType === 'touch' ? FINGER_REACH * devicePixelRatio : 0
  const nodes = rendering.selectedNodes.value.filter(node => node.parentNodeId !== null)
  if (!nodes.length) return null
  const hit = hitAt(event)
  // An open list covers the handles.
  if (hit?.selectHitTarget && hit.selectHitTarget.kind !== 'trigger') return null
  for (const node of nodes)
    for (const [handle, shape] of resizeHandlesOf(node, permissionsOf(rendering, node), devicePixelRatio))
      if (isOnHandle(shape, point, reach)) return { kind: 'resize', node, handle }
  for (const node of nodes)
    if (isOnHandle(rotationHandleOf(node, devicePixelRatio).circle, point, reach)) return { kind: 'rotate', node }
  // In a focused input, dragging selects text.
  if (!hit || hit.scrollbarHitTarget || hit.input?.isFocused) return null
  const { node } = hit
  return nodes.includes(node) && permissionsOf(rendering, node).canMove ? { kind: 'move', node } : null
}
/** Whether a box is inside another one, at any depth. */
export function isDescendantOf({ getNode }: Rendering, node: SceneNode, container: SceneNode) {
  for (let at = getNode(node.parentNodeId); at; at = getNode(at.parentNodeId)) if (at === container) return true
  return false
}
