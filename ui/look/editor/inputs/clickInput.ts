import type { Hit } from '../../scene/hitTest.ts'
import { numberCaretIndexAt, textInputCaretIndex } from '../../scene/inputs/textLine.ts'
import { textAreaCaretIndexAt } from '../../scene/inputs/textArea.ts'
import { InputKind } from '../../values/kinds.ts'
import type { Point } from '../../values/matrix.ts'
import type { Rendering } from '../context.ts'
import { lookEditorBus } from './lookEditorBus.ts'

/** Hands a click on a picture of an input to the real one. The point is one of the container. */
export function clickInput(
  { change }: Pick<Rendering, 'change'>,
  context: CanvasRenderingContext2D,
  { node, input, selectHitTarget }: Hit,
  point: Point,
) {
  const { nodeId } = node
  if (!input || input.disabled) return
  switch (input.kind) {
    case InputKind.Number: {
      const caretIndex = numberCaretIndexAt(context, node, input, point)
      return lookEditorBus.emit('NUMBER_INPUT_CLICK', { nodeId, caretIndex })
    }
    case InputKind.TextArea: {
      const caretIndex = textAreaCaretIndexAt(context, node, input, point)
      return lookEditorBus.emit('TEXT_AREA_CLICK', { nodeId, caretIndex })
    }
    case InputKind.TextInput: {
      const caretIndex = textInputCaretIndex(context, node, input, point)
      return lookEditorBus.emit('TEXT_INPUT_CLICK', { nodeId, caretIndex })
    }
    case InputKind.Toggle:
      return change(node, () => (node.inputState = { ...input, value: !input.value }))
    case InputKind.Select:
      if (selectHitTarget?.kind === 'option')
        lookEditorBus.emit('SELECT_OPTION_CLICK', { nodeId, option: selectHitTarget.value })
      else lookEditorBus.emit('SELECT_TRIGGER_CLICK', { nodeId })
  }
}
