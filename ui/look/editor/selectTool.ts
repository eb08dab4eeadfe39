import { computed, shallowRef, watch } from 'vue'
import type { SceneNode } from '../scene/sceneNode.ts'
import type { Rendering } from './context.ts'
import { useNodeMoving, useNodeResizing, useNodeRotating } from './gestures/nodeGestures.ts'
import { cursorOf, type DragAction, dragActionAt, permissionsOf } from './dragActions.ts'
import { resizeHandlesOf, rotationHandleOf } from './handles.ts'
import { drawHandle, drawOnScreen, strokeNodeOutline } from './outlines.ts'
import type { Manipulation, ManipulationSurface } from './tools.ts'

/** Maximum time between the end of a gesture and its click, in milliseconds. */
const CLICK_DELAY = 100

/** Moves, resizes and rotates the selected box. */
export function useSelectTool(rendering: Rendering, { hitAt, requestFrame }: ManipulationSurface): Manipulation {
  const { getNode, selectedNodes, setCursor, setHoveredNode, themingContext } = rendering
  const { isMoving, startMoving } = useNodeMoving(rendering)
  const { isResizing, startResizing } = useNodeResizing(rendering)
  const { isRotating, startRotating } = useNodeRotating(rendering)
  const isGesturing = computed(() => isMoving.value || isResizing.value || isRotating.value)
  const dragAction = shallowRef<DragAction | null>(null)
  watch(dragAction, requestFrame)

  let pressedAt = { clientX: 0, clientY: 0 }
  let hasMoved = false
  let endedAt = Number.NEGATIVE_INFINITY
  watch(
    isGesturing,
    isGoingOn => {
      if (isGoingOn) return
      // A press on the box itself without any movement is a click.
      if (hasMoved || dragAction.value?.kind !== 'move') endedAt = performance.now()
      setDragAction(null)
    },
    { flush: 'sync' },
  )

  function setDragAction(found: DragAction | null) {
    const current = dragAction.value
    const isSame =
      current?.node === found?.node && current?.kind === found?.kind && handleOf(current) === handleOf(found)
    if (!isSame) dragAction.value = found
    setCursor(cursorOf(found))
    // No box is hovered while the pointer could drag one.
    if (found) setHoveredNode(null)
  }
  function paintMarks(context: CanvasRenderingContext2D, node: SceneNode) {
    const theming = themingContext.value
    const active = dragAction.value?.node === node ? handleOf(dragAction.value) : null
    strokeNodeOutline(context, node.path, node.worldMatrix, theming)
    drawOnScreen(context, theming, () => {
      const { stemStart, stemEnd, circle } = rotationHandleOf(node, devicePixelRatio)
      context.beginPath()
      context.moveTo(stemStart.x, stemStart.y)
      context.lineTo(stemEnd.x, stemEnd.y)
      context.stroke()
      drawHandle(context, circle)
      const handles = resizeHandlesOf(node, permissionsOf(rendering, node), devicePixelRatio, active)
      for (const shape of handles.values()) drawHandle(context, shape)
    })
  }
  return {
    /** Handles the click after a gesture, so that it doesn't change the selection. */
    click: () => performance.now() - endedAt < CLICK_DELAY,
    press(event) {
      const found = dragActionAt(rendering, hitAt, event)
      setDragAction(found)
      pressedAt = event
      hasMoved = false
      if (!found) return false
      const { node } = found
      const parent = getNode(node.parentNodeId)
      if (found.kind === 'resize') startResizing(event, node, parent, found.handle)
      else if (found.kind === 'move') startMoving(event, node, parent)
      else {
        startRotating(event, node)
        setCursor('grabbing')
      }
      return true
    },
    /** Returns true while the pointer drags a box or could drag one. */
    move(event) {
      if (isGesturing.value) {
        hasMoved ||= event.clientX !== pressedAt.clientX || event.clientY !== pressedAt.clientY
        return true
      }
      setDragAction(dragActionAt(rendering, hitAt, event))
      return dragAction.value !== null
    },
    leave() {
      if (!isGesturing.value && dragAction.value) setDragAction(null)
    },
    paint(context) {
      for (const node of selectedNodes.value) if (node.parentNodeId !== null) paintMarks(context, node)
    },
  }
}
const handleOf = (dragAction: DragAction | null) => (dragAction?.kind === 'resize' ? dragAction.handle : null)
