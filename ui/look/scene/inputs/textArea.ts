import type { TextAreaInputState } from '../../values/inputState.ts'
import type { Point } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'
import type { Theming } from '../view.ts'
import { caretOf, characterIndexAtX, isActive, setInputFont, widthBefore } from './characters.ts'
import { pointerToContentPoint, withNodeContentTransform } from './contentSpace.ts'
import { framePath, type InputPaintOptions, paintInputFrame, selectionColor } from './frame.ts'
import { LINE_HEIGHT, PADDING } from './measures.ts'
import { lineIndexOfCaret, type WrappedLine, wrapTextAreaLines } from './wrapping.ts'

const wrapped = new WeakMap<SceneNode, { text: string; width: number; lines: WrappedLine[] }>()

/** Remembered for as long as text and width stay: the caret alone moves often. */
function linesOf(context: CanvasRenderingContext2D, node: SceneNode, text: string) {
  const width = node.lastContentWidth - 2 * PADDING
  let last = wrapped.get(node)
  if (last?.text !== text || last.width !== width) {
    last = { text, width, lines: wrapTextAreaLines(context, text, width) }
    wrapped.set(node, last)
  }
  return last.lines
}
/** While somebody writes, the caret's line is the last one to be seen, once it is further down than there are rows. */
const firstVisibleLine = (lines: WrappedLine[], state: TextAreaInputState) =>
  isActive(state) ? Math.max(0, lineIndexOfCaret(lines, caretOf(state)) - state.rows + 1) : 0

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
  const alpha = context.globalAlpha
  setInputFont(context)
  context.textBaseline = 'top'
  context.fillStyle = 'black'

  const lines = text ? linesOf(context, node, text) : [{ text: '', startIndex: 0 }]
  const first = firstVisibleLine(lines, state)
  const visible = lines.slice(first, first + rows)
  const xOf = (line: WrappedLine, index: number) =>
    PADDING + widthBefore(context, line.text, Math.max(0, index - line.startIndex))
  if (isActive(state)) {
    const [start, end] = [state.selectionStart ?? 0, state.selectionEnd ?? 0]
    const caretRow = lineIndexOfCaret(lines, caretOf(state)) - first
    for (const [row, line] of visible.entries()) {
      const top = PADDING + row * LINE_HEIGHT
      if (start === end) {
        if (row === caretRow) context.fillRect(xOf(line, end), top, 1, LINE_HEIGHT)
      } else if (end > line.startIndex && start <= line.startIndex + line.text.length) {
        context.fillStyle = selectionColor(theming)
        context.fillRect(xOf(line, start), top, xOf(line, end) - xOf(line, start), LINE_HEIGHT)
        context.fillStyle = 'black'
      }
    }
  }
  context.globalAlpha = alpha * (disabled ? 0.5 : text ? 1 : 0.4)
  if (!text) context.fillText(placeholder, PADDING, PADDING)
  for (const [row, line] of visible.entries()) context.fillText(line.text, PADDING, PADDING + row * LINE_HEIGHT)
  context.globalAlpha = alpha
}

/** Where in its text a click on the area puts the caret; the point is one of the container. */
export function textAreaCaretIndexAt(
  context: CanvasRenderingContext2D,
  node: SceneNode,
  state: TextAreaInputState,
  point: Point,
) {
  if (!state.text) return 0
  setInputFont(context)
  const lines = linesOf(context, node, state.text)
  const { x, y } = pointerToContentPoint(node, point)
  const row = firstVisibleLine(lines, state) + Math.floor((y - PADDING) / LINE_HEIGHT)
  const line = lines[Math.min(Math.max(row, 0), lines.length - 1)]!
  return line.startIndex + characterIndexAtX(context, line.text, Math.max(0, x - PADDING))
}
