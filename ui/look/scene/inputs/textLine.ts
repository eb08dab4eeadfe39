import type { NumberInputState, TextInputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import type { Point } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'
import { caretOf, characterIndexAtX, isActive, setInputFont, widthBefore } from './characters.ts'
import { pointerToContentPoint, withNodeContentTransform } from './contentSpace.ts'
import { framePath, type InputPaintOptions, inputFieldHeight, paintInputFrame, selectionColor } from './frame.ts'
import { LINE_HEIGHT, PADDING } from './measures.ts'

type LineState = NumberInputState | TextInputState
type DrawInput<State> = (
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: State,
  options: InputPaintOptions,
) => void

const textOf = (state: LineState) =>
  state.kind === InputKind.Number ? (state.typed ?? String(state.value)) : state.text

/** How far a text that is too long is moved while somebody writes, so that the caret can be seen. */
function scrollOf(context: CanvasRenderingContext2D, node: SceneNode, state: LineState) {
  const text = textOf(state)
  const room = node.lastContentWidth - 2 * PADDING
  if (!isActive(state) || widthBefore(context, text, text.length) <= room) return 0
  return Math.max(0, widthBefore(context, text, caretOf(state)) - room)
}

/** On the middle line of a field with one row; pale when it only says what to enter. */
export function drawInputText(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  { text, placeholder, disabled }: { text: string; placeholder: string; disabled?: boolean },
  scroll = 0,
) {
  const alpha = context.globalAlpha
  setInputFont(context)
  context.textBaseline = 'middle'
  context.fillStyle = 'black'
  if (!text && !disabled) context.globalAlpha = alpha * 0.4
  context.fillText(text || placeholder, PADDING - scroll, inputFieldHeight(node) / 2)
  context.globalAlpha = alpha
}

const drawLine: DrawInput<LineState> = (context, node, state, options) =>
  withNodeContentTransform(context, node, () => {
    paintInputFrame(context, framePath(node), state, options)
    setInputFont(context)
    const scroll = scrollOf(context, node, state)
    const text = textOf(state)
    drawInputText(context, node, { ...state, text }, scroll)
    if (!isActive(state)) return
    const xOf = (index: number) => PADDING - scroll + widthBefore(context, text, index)
    const top = (inputFieldHeight(node) - LINE_HEIGHT) / 2
    const [start, end] = [state.selectionStart ?? 0, state.selectionEnd ?? 0]
    if (start !== end) context.fillStyle = selectionColor(options)
    const from = xOf(start === end ? caretOf(state) : start)
    context.fillRect(from, top, start === end ? 1 : xOf(end) - from, LINE_HEIGHT)
  })
export const drawNumberInput: DrawInput<NumberInputState> = drawLine
export const drawTextInput: DrawInput<TextInputState> = drawLine

/** Where in its text a click on the field puts the caret; the point is one of the container. */
function caretIndexInLine(context: CanvasRenderingContext2D, node: SceneNode, state: LineState, point: Point) {
  setInputFont(context)
  const { x } = pointerToContentPoint(node, point)
  return characterIndexAtX(context, textOf(state), Math.max(0, x - PADDING + scrollOf(context, node, state)))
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
