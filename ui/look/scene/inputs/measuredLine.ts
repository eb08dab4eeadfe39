import { type Direction, directionOf, visualRunsOf } from '../../text/direction.ts'
import { characterIndexAtX, widthBefore } from './characters.ts'

/** A run of characters in one direction, and its position in the line. */
interface Part {
  text: string
  start: number
  left: number
  right: number
  isReversed: boolean
}

/** A line of text in an input, with the positions of its characters. The context's font must be that of inputs. */
export class MeasuredLine {
  private placed: Part[] | undefined

  constructor(
    private readonly context: CanvasRenderingContext2D,
    readonly text: string,
    readonly direction: Direction = directionOf(text) ?? 'ltr',
  ) {}

  get width() {
    return this.parts.at(-1)?.right ?? 0
  }
  /** Returns the left offset of the line in a field of this width. Right-to-left lines are aligned right. */
  leftIn(fieldWidth: number) {
    return this.direction === 'rtl' ? fieldWidth - this.width : 0
  }
  /** Returns the caret position at an index, which may be after an omitted trailing space. */
  xOf(index: number) {
    const at = Math.min(index, this.text.length)
    const part = this.parts.find(({ start, text }) => (at ? start < at && at <= start + text.length : !start))
    return part ? xIn(this.context, part, at) : 0
  }
  indexAt(x: number) {
    const part = this.parts.find(({ right }) => x < right) ?? this.parts.at(-1)
    if (!part) return 0
    const { text, start, left, right, isReversed } = part
    return start + characterIndexAtX(this.context, text, isReversed ? right - x : x - left)
  }
  /**
   * Returns the horizontal ranges of the characters between two indexes. Text with mixed directions can have several.
   */
  spansOf(from: number, to: number) {
    return this.parts.flatMap(part => {
      const [start, end] = [Math.max(from, part.start), Math.min(to, part.start + part.text.length)]
      if (start >= end) return []
      const [one, other] = [xIn(this.context, part, start), xIn(this.context, part, end)]
      return [{ left: Math.min(one, other), width: Math.abs(other - one) }]
    })
  }
  draw(left: number, y: number) {
    this.context.direction = this.direction
    this.context.textAlign = 'left'
    this.context.fillText(this.text, left, y)
  }

  private get parts() {
    let left = 0
    this.placed ??= visualRunsOf(this.text, this.direction).map(({ start, end, level }) => {
      const text = this.text.slice(start, end)
      const right = left + this.context.measureText(text).width
      const part = { text, start, left, right, isReversed: level % 2 === 1 }
      left = right
      return part
    })
    return this.placed
  }
}

function xIn(context: CanvasRenderingContext2D, { text, start, left, right, isReversed }: Part, index: number) {
  const width = widthBefore(context, text, index - start)
  return isReversed ? right - width : left + width
}
