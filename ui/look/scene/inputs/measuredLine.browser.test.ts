import { expect, it, onTestFinished } from 'vitest'
import { setInputFont } from './characters.ts'
import { FONT } from './measures.ts'
import { MeasuredLine } from './measuredLine.ts'

/** Returns the bounding rectangle of each character, as laid out by the browser. */
function placesOnPage(text: string) {
  const line = document.body.appendChild(document.createElement('span'))
  onTestFinished(() => line.remove())
  Object.assign(line, { dir: 'auto', textContent: text })
  line.style.cssText = `font: ${FONT}; white-space: pre; position: fixed; left: 0`
  return [...text].map((_, index) => {
    const range = document.createRange()
    range.setStart(line.firstChild!, index)
    range.setEnd(line.firstChild!, index + 1)
    return range.getBoundingClientRect()
  })
}

function lineOf(text: string) {
  const context = new OffscreenCanvas(1, 1).getContext('2d')! as unknown as CanvasRenderingContext2D
  setInputFont(context)
  return new MeasuredLine(context, text)
}

it.each(['Hi (12)', 'שלום, עולם!', 'abc שלום 12 עולם!', 'שלום abc def.', 'مرحبا بالعالم abc'])(
  'positions the characters of %j like the browser',
  text => {
    const line = lineOf(text)
    for (const [index, { left, right }] of placesOnPage(text).entries()) {
      const [span] = line.spansOf(index, index + 1)
      expect(Math.abs(span!.left - left)).toBeLessThan(1)
      expect(Math.abs(span!.left + span!.width - right)).toBeLessThan(1)
      expect([index, index + 1]).toContain(line.indexAt((left + right) / 2))
    }
  },
)

it('moves the caret from the right to the left end of a right-to-left text', () => {
  const text = 'שלום abc.'
  const line = lineOf(text)
  // The last index is after a trailing space, which wrapped lines omit.
  expect([0, text.length, text.length + 1].map(index => line.xOf(index))).toEqual([line.width, 0, 0])
})
