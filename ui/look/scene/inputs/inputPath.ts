import { InputKind } from '../../values/kinds.ts'
import type { SceneNode } from '../sceneNode.ts'
import type { Area } from '../area.ts'
import { framePath, inputFieldHeight } from './inputFrame.ts'
import { OPTION_HEIGHT } from './measures.ts'
import { rowsOf, type SelectPaths, selectPathsOf } from './select.ts'
import { TOGGLE_HEIGHT, TOGGLE_WIDTH, togglePath } from './toggle.ts'

/** Returns the hit area of a box's input, in coordinates of the content box. */
export function inputPathOf(node: SceneNode): Path2D | SelectPaths | null {
  const state = node.inputState
  switch (state?.kind) {
    case undefined:
      return null
    case InputKind.Select:
      return selectPathsOf(node, state)
    case InputKind.TextArea:
      return framePath(node, state.rows)
    case InputKind.Toggle:
      return togglePath()
    default:
      return framePath(node)
  }
}

/**
 * Returns the area that an input may paint on, in coordinates of the content box. An open list extends below the box.
 */
export function inputAreaOf(node: SceneNode): Area | null {
  const state = node.inputState
  if (!state) return null
  const isToggle = state.kind === InputKind.Toggle
  const rows = state.kind === InputKind.Select && state.open ? rowsOf(state).length : 0
  return {
    left: 0,
    top: 0,
    right: Math.max(node.lastContentWidth, isToggle ? TOGGLE_WIDTH : 0),
    bottom: Math.max(node.lastContentHeight, isToggle ? TOGGLE_HEIGHT : inputFieldHeight(node) + rows * OPTION_HEIGHT),
  }
}
