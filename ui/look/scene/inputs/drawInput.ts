import { InputKind } from '../../values/kinds.ts'
import type { SceneNode } from '../sceneNode.ts'
import type { InputPaintOptions } from './inputFrame.ts'
import { drawSelectInput } from './select.ts'
import { drawTextAreaInput } from './textArea.ts'
import { drawNumberInput, drawTextInput } from './textLine.ts'
import { drawToggleInput } from './toggle.ts'

export function drawInput(context: CanvasRenderingContext2D, node: SceneNode, options: InputPaintOptions) {
  const state = node.inputState
  switch (state?.kind) {
    case InputKind.Number:
      return drawNumberInput(context, node, state, options)
    case InputKind.Select:
      return drawSelectInput(context, node, state, options)
    case InputKind.TextArea:
      return drawTextAreaInput(context, node, state, options)
    case InputKind.TextInput:
      return drawTextInput(context, node, state, options)
    case InputKind.Toggle:
      return drawToggleInput(context, node, state, options)
  }
}
