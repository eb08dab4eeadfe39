import type { TextAreaInputState } from '../../values/inputState.ts'
import type { Point } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'
import type { Theming } from '../view.ts'
import { caretOf, isActive } from './characters.ts'
import { pointerToContentPoint, withNodeContentTransform } from './contentSpace.ts'
import { framePath, type InputPaintOptions, inputFieldHeight, paintInputFrame, selectionColor } from './inputFrame.ts'
import { LINE_HEIGHT, PADDING, toTextPosition } from './measures.ts'
import { textAreaViewOf } from './textAreaView.ts'
import { MeasuredLine } from './measuredLine.ts'

export function drawTextAreaInput(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextAreaInputState,
  options: InputPaintOptions,
) {
  withNodeContentTransform(context, node, () => {
    paintInputFrame(context, framePath(node, state.rows), state, options)
    drawTextAreaContent(context, node, state, options)
  })
}

function drawTextAreaContent(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextAreaInputState,
  theming: Theming,
) {
  const { text, placeholder, disabled, rows } = state
  const view = textAreaViewOf(context, node, state)
  const alpha = context.globalAlpha
  const textAlpha = alpha * (disabled ? 0.5 : text ? 1 : 0.4)
  // A field lower than one row shows the middle of the row.
  const top = Math.min(PADDING, (inputFieldHeight(node, rows) - LINE_HEIGHT) / 2)
  const [start, end] = [state.selectionStart ?? 0, state.selectionEnd ?? 0]
  context.textBaseline = 'top'

  for (const [row, { startIndex }] of view.lines.slice(view.firstLine, view.firstLine + rows).entries()) {
    const index = view.firstLine + row
    const { measured, left } = text ? view.measuredLine(index) : placeholderIn(context, node, placeholder)
    const y = top + row * LINE_HEIGHT
    if (isActive(state)) {
      context.fillStyle = selectionColor(theming)
      for (const span of measured.spansOf(start - startIndex, end - startIndex))
        context.fillRect(PADDING + left + span.left, y, span.width, LINE_HEIGHT)
      context.fillStyle = 'black'
      if (start === end && index === view.caret.line)
        context.fillRect(PADDING + left + measured.xOf(end - startIndex), y, 1, LINE_HEIGHT)
    }
    context.fillStyle = 'black'
    context.globalAlpha = textAlpha
    measured.draw(PADDING + left, y)
    context.globalAlpha = alpha
  }
}
function placeholderIn(context: CanvasRenderingContext2D, node: SceneNode, placeholder: string) {
  const measured = new MeasuredLine(context, placeholder)
  return { measured, left: measured.leftIn(node.lastContentWidth - 2 * PADDING) }
}

/** Converts a point of the container to a position in the visible text. */
function pointIn(node: SceneNode, { rows }: TextAreaInputState, point: Point): Point {
  const { x, y } = pointerToContentPoint(node, point)
  return { x: toTextPosition(x, node.lastContentWidth), y: toTextPosition(y, inputFieldHeight(node, rows)) }
}
/** Returns the caret index for a click at a point of the container. */
export const textAreaCaretIndexAt = (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextAreaInputState,
  point: Point,
) => textAreaViewOf(context, node, state).indexAt(pointIn(node, state, point))

/** Returns the selection after a key that moves the caret by visible lines, or null for other keys. */
export function textAreaSelectionAfter(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextAreaInputState,
  { key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>,
) {
  const [start, end] = [state.selectionStart ?? 0, state.selectionEnd ?? 0]
  const caret = caretOf(state)
  const isBackward = key === 'Home' || key.endsWith('Up')
  const caretIndex = textAreaViewOf(context, node, state).indexAfter(key, shiftKey ? caret : isBackward ? start : end)
  if (caretIndex === null) return null
  return { caretIndex, from: shiftKey ? start + end - caret : caretIndex }
}
