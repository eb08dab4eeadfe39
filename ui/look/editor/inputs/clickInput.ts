import type { Hit } from '../../scene/hitTest.ts'
import { fieldText } from '../../scene/inputs/characters.ts'
import { textAreaCaretIndexAt } from '../../scene/inputs/textArea.ts'
import { numberCaretIndexAt, textInputCaretIndex } from '../../scene/inputs/textLine.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import type { InputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import type { Point } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'
import { clickSelectionRange } from './clickSelectionRange.ts'
import { lookEditorBus } from './lookEditorBus.ts'

/** Returns the caret index at a point of the container, or null for an input without a caret. */
export function caretIndexAt(context: CanvasRenderingContext2D, node: SceneNode, input: InputState, point: Point) {
  if (input.kind === InputKind.Number) return numberCaretIndexAt(context, node, input, point)
  if (input.kind === InputKind.TextArea) return textAreaCaretIndexAt(context, node, input, point)
  return input.kind === InputKind.TextInput ? textInputCaretIndex(context, node, input, point) : null
}

const FIELD_CLICKS = {
  [InputKind.Number]: 'NUMBER_INPUT_CLICK',
  [InputKind.TextArea]: 'TEXT_AREA_CLICK',
  [InputKind.TextInput]: 'TEXT_INPUT_CLICK',
} as const
/** Moves the caret of an input, and selects the text between `from` and the caret. */
export function putCaret({ nodeId, inputState }: SceneNode, caretIndex: number, from = caretIndex) {
  const kind = inputState?.kind
  if (kind !== undefined && kind in FIELD_CLICKS)
    lookEditorBus.emit(FIELD_CLICKS[kind as keyof typeof FIELD_CLICKS], { nodeId, caretIndex, from })
}

/** Forwards a click on a painted input to the native one. `clicks` is the number of clicks in quick succession. */
export function clickInput(
  { change }: Pick<Rendering, 'change'>,
  context: CanvasRenderingContext2D,
  { node, input, selectHitTarget }: Hit,
  point: Point,
  clicks: number,
) {
  const { nodeId } = node
  if (!input || input.disabled) return
  if (input.kind === InputKind.Toggle) change(node, () => (node.inputState = { ...input, value: !input.value }))
  else if (input.kind !== InputKind.Select) {
    const [from, to] = clickSelectionRange(fieldText(input), caretIndexAt(context, node, input, point)!, clicks)
    putCaret(node, to, from)
  } else if (selectHitTarget?.kind === 'option') {
    const { value: option, index } = selectHitTarget
    lookEditorBus.emit('SELECT_OPTION_CLICK', { nodeId, option, index })
  } else if (selectHitTarget?.kind === 'trigger') lookEditorBus.emit('SELECT_TRIGGER_CLICK', { nodeId })
}
