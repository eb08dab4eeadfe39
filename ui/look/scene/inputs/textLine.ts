import type { NumberInputState, TextInputState } from '../../values/inputState.ts'
import type { Point } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'
import { caretOf, fieldText, isActive, setInputFont } from './characters.ts'
import { pointerToContentPoint, withNodeContentTransform } from './contentSpace.ts'
import { framePath, type InputPaintOptions, inputFieldHeight, paintInputFrame, selectionColor } from './inputFrame.ts'
import { LINE_HEIGHT, PADDING, toTextPosition } from './measures.ts'
import { MeasuredLine } from './measuredLine.ts'

type LineState = NumberInputState | TextInputState
type DrawInput<State> = (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: State,
  options: InputPaintOptions,
) => void
interface Texts {
  text: string
  placeholder: string
  disabled?: boolean
}

function lineOf(context: CanvasRenderingContext2D, { text, placeholder }: Texts) {
  setInputFont(context)
  return new MeasuredLine(context, text || placeholder)
}

/** Left offsets of scrolled texts in focused fields, in pixels. */
const lefts = new WeakMap<SceneNode, number>()

/** Returns the left offset of the line from the padding. It scrolls only as far as needed to show the caret. */
function leftOf(node: SceneNode, state: LineState, line: MeasuredLine) {
  const fieldWidth = node.lastContentWidth - 2 * PADDING
  const start = line.leftIn(fieldWidth)
  if (!isActive(state) || line.width <= fieldWidth) {
    lefts.delete(node)
    return start
  }
  const caret = line.xOf(caretOf(state))
  const seen = Math.min(Math.max(lefts.get(node) ?? start, -caret), fieldWidth - caret)
  const left = Math.min(Math.max(seen, fieldWidth - line.width), 0)
  lefts.set(node, left)
  return left
}

/** Draws a line in the vertical center of a field with one row. Placeholders are paler. */
function drawInputLine(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  { text, disabled }: Texts,
  line: MeasuredLine,
  left: number,
) {
  const alpha = context.globalAlpha
  context.textBaseline = 'middle'
  context.fillStyle = 'black'
  if (!text && !disabled) context.globalAlpha = alpha * 0.4
  line.draw(PADDING + left, inputFieldHeight(node) / 2)
  context.globalAlpha = alpha
}

/** Draws the text of a field that can't have a caret, in the given width. */
export function drawInputText(context: CanvasRenderingContext2D, node: SceneNode, texts: Texts, fieldWidth: number) {
  const line = lineOf(context, texts)
  drawInputLine(context, node, texts, line, line.leftIn(fieldWidth))
}

const drawLine: DrawInput<LineState> = (context, node, state, options) =>
  withNodeContentTransform(context, node, () => {
    paintInputFrame(context, framePath(node), state, options)
    const texts = { ...state, text: fieldText(state) }
    const line = lineOf(context, texts)
    const left = leftOf(node, state, line)
    drawInputLine(context, node, texts, line, left)
    if (!isActive(state)) return
    const top = (inputFieldHeight(node) - LINE_HEIGHT) / 2
    const [start, end] = [state.selectionStart ?? 0, state.selectionEnd ?? 0]
    if (start === end) return context.fillRect(PADDING + left + line.xOf(end), top, 1, LINE_HEIGHT)
    context.fillStyle = selectionColor(options)
    for (const span of line.spansOf(start, end))
      context.fillRect(PADDING + left + span.left, top, span.width, LINE_HEIGHT)
  })
export const drawNumberInput: DrawInput<NumberInputState> = drawLine
export const drawTextInput: DrawInput<TextInputState> = drawLine

/** Returns the caret index for a click at a point of the container. */
function caretIndexInLine(context: CanvasRenderingContext2D, node: SceneNode, state: LineState, point: Point) {
  const text = fieldText(state)
  if (!text) return 0
  const line = lineOf(context, { ...state, text })
  const { x } = pointerToContentPoint(node, point)
  return line.indexAt(toTextPosition(x, node.lastContentWidth) - leftOf(node, state, line))
}
export const numberCaretIndexAt: (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: NumberInputState,
  point: Point,
) => number = caretIndexInLine
export const textInputCaretIndex: (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextInputState,
  point: Point,
) => number = caretIndexInLine
