import type { TextAreaInputState } from '../../values/inputState.ts'
import type { Point } from '../../values/matrix.ts'
import type { SceneNode } from '../sceneNode.ts'
import { caretOf, isActive, setInputFont } from './characters.ts'
import { inputFieldHeight } from './inputFrame.ts'
import { LINE_HEIGHT, PADDING } from './measures.ts'
import { lineIndexOfCaret, type WrappedLine, wrapTextAreaLines } from './wrapping.ts'
import { MeasuredLine } from './measuredLine.ts'

interface Caret {
  index: number
  /** Stored because an index within a broken word is both the end of a line and the start of the next. */
  line: number
  /** Horizontal position that Up and Down keep across shorter lines, in pixels. */
  x?: number
}

/** Wrapped lines, scroll position and caret of a text area. */
class TextAreaView {
  firstLine = 0
  caret: Caret = { index: 0, line: 0 }
  lines: WrappedLine[] = []
  private text: string | null = null
  private width = 0
  private rows = 1

  constructor(private context: CanvasRenderingContext2D) {}

  /** Updates the view for a new state, and scrolls only as far as needed to show the caret. */
  follow(context: CanvasRenderingContext2D, node: SceneNode, state: TextAreaInputState) {
    this.context = context
    setInputFont(context)
    this.wrap(state.text, node.lastContentWidth - 2 * PADDING)
    this.caret = this.caretAt(caretOf(state))
    // A row counts as visible if at least 90 % of it fits.
    const fitting = Math.floor((inputFieldHeight(node, state.rows) - 2 * PADDING) / LINE_HEIGHT + 0.1)
    this.rows = Math.max(fitting, 1)
    const { line } = this.caret
    const first = Math.min(Math.max(this.firstLine, line - this.rows + 1), line, this.lines.length - this.rows)
    this.firstLine = isActive(state) ? Math.max(first, 0) : 0
  }
  /** Returns a line that can be drawn, and its left offset in pixels. */
  measuredLine(line: number) {
    const { text, direction } = this.lines[line]!
    const measured = new MeasuredLine(this.context, text, direction)
    return { measured, left: measured.leftIn(this.width) }
  }
  /** Moves the caret to a point in the visible text, and returns its index. */
  indexAt({ x, y }: Point) {
    return this.putCaret(this.within(this.firstLine + Math.floor(y / LINE_HEIGHT)), x)
  }
  /** Moves the caret for a key, and returns its index, or null if the key doesn't move by lines. */
  indexAfter(key: string, from: number) {
    const steps = { Home: 0, End: 0, ArrowUp: -1, ArrowDown: 1, PageUp: -this.rows, PageDown: this.rows }[key]
    if (steps === undefined) return null
    const caret = this.caretAt(from)
    const line = this.within(caret.line + steps)
    if (line !== caret.line) {
      const { measured, left } = this.measuredLine(caret.line)
      const x = caret.x ?? left + measured.xOf(from - this.lines[caret.line]!.startIndex)
      return this.putCaret(line, x, x)
    }
    const { startIndex, text } = this.lines[line]!
    this.caret = { index: key === 'End' || steps > 0 ? startIndex + text.length : startIndex, line }
    return this.caret.index
  }

  private wrap(text: string, width: number) {
    if (text === this.text && width === this.width) return
    this.text = text
    this.width = width
    this.lines = wrapTextAreaLines(this.context, text, width)
    this.caret = { index: -1, line: 0 }
  }
  private within = (line: number) => Math.min(Math.max(line, 0), this.lines.length - 1)
  private caretAt = (index: number): Caret =>
    index === this.caret.index ? this.caret : { index, line: lineIndexOfCaret(this.lines, index) }
  private putCaret(line: number, at: number, x?: number) {
    const { measured, left } = this.measuredLine(line)
    this.caret = { index: this.lines[line]!.startIndex + measured.indexAt(at - left), line, x }
    return this.caret.index
  }
}

const views = new WeakMap<SceneNode, TextAreaView>()
export function textAreaViewOf(context: CanvasRenderingContext2D, node: SceneNode, state: TextAreaInputState) {
  let view = views.get(node)
  if (!view) views.set(node, (view = new TextAreaView(context)))
  view.follow(context, node, state)
  return view
}
