import { InputKind } from '../../values/kinds.ts'
import type { SceneNode } from '../sceneNode.ts'
import { framePath } from './frame.ts'
import { type SelectPaths, selectPathsOf } from './select.ts'
import { togglePath } from './toggle.ts'

/** Where the input of a box can be hit, in its content's space. */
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
