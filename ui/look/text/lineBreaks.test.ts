import { expect, it } from 'vitest'
import { flattenInlineRuns } from './inlineRuns.ts'
import { breakLines } from './lineBreaks.ts'
import { measureEvenLetters, styledTree } from './testing.ts'
import { measureRuns } from './textPieces.ts'
import type { LayoutDebugEvent } from './types.ts'

function linesOf(html: string, width: number, style = '', debug?: (event: LayoutDebugEvent) => void) {
  const measurer = measureEvenLetters(debug)
  const [block] = styledTree(`<p style="${style}">${html}</p>`).children
  const pieces = measureRuns(measurer, flattenInlineRuns(block!.children))
  return breakLines(measurer, pieces, width, block!.style.whiteSpace).lines
}
const texts = (...given: Parameters<typeof linesOf>) =>
  linesOf(...given).map(({ words }) => words.map(({ text }) => text).join(''))

it.each<[string, string, number, string[], string?]>([
  ['between words', 'aaa bbb ccc', 70, ['aaa bbb', 'ccc']],
  ['at consecutive spaces', 'aaa   bbb', 30, ['aaa', 'bbb']],
  ['at a line feed', 'a<br>b<br><br>c', 70, ['a', 'b', '', 'c']],
  ['at a line feed before the first word', '<br>a', 70, ['', 'a']],
  ['with a hyphen at a soft hyphen', 'aaa&shy;bbb&shy;ccc', 70, ['aaabbb-', 'ccc']],
  ['but not at a soft hyphen if the word fits', 'aaa&shy;bbb', 70, ['aaabbb']],
  ['at a soft hyphen before another style', 'aaa&shy;<b>bbb</b>', 40, ['aaa-', 'bbb']],
  ['without a hyphen at a zero-width space', 'aaa\u200bbbb', 40, ['aaa', 'bbb']],
  ['after the last hyphen that fits', 'x up-to-date', 80, ['x up-to-', 'date']],
  ['but not after a minus sign', 'aaa -5 (-7)', 50, ['aaa', '-5', '(-7)']],
  ['after a hyphen before a number', 'aaa B-52', 60, ['aaa B-', '52']],
  ['at several hyphens of one word', 'xxxx aaa-bbbb-cccc', 80, ['xxxx', 'aaa-', 'bbbb-', 'cccc']],
  ['never within a word', 'a bbbbbbb c', 40, ['a', 'bbbbbbb', 'c']],
  ['within a word if its style allows it', 'a bbbbbbb c', 40, ['a', 'bbbb', 'bbb', 'c'], 'overflow-wrap: break-word'],
  ['between CJK characters', 'ab漢字漢字', 45, ['ab漢字', '漢字']],
  ['not before a comma in another style', 'aa <b>bb</b>, cc', 50, ['aa bb,', 'cc']],
  ['never if the style forbids wrapping', 'aaa bbb ccc', 40, ['aaa bbb ccc'], 'white-space: nowrap'],
  ['with all spaces of preserved text', '  a  b', 70, ['  a  b'], 'white-space: pre-wrap'],
])('breaks lines %s', (_, html, width, expected, style) => {
  expect(texts(html, width, style)).toEqual(expected)
})

it('extends a tab to the next tab stop', () => {
  const [, tab, , second] = linesOf('a\tb\tc', 1000, 'white-space: pre-wrap')[0]!.words
  expect([tab!.width, second!.width]).toEqual([70, 70])
})

it('keeps the padding of an inline box next to its text', () => {
  const box = '<span style="background: red; padding: 0 5px">bbb</span>'
  const [line, ...others] = linesOf(`aaa ${box}`, 75)
  expect(others).toEqual([])
  expect(line!.totalWidth).toBe(80)
})

it('reports measurements and line breaks to the debug callback', () => {
  const seen: string[] = []
  linesOf('aaa bbb', 40, '', ({ message }) => seen.push(message))
  expect(seen).toEqual([
    '"aaa" delta=30.00 direct=30.00 diff=0.00 cumText="aaa"',
    '"bbb" delta=30.00 direct=30.00 diff=0.00 cumText="aaa bbb"',
    '"bbb" overflow=30.00 wrap=true lineWidth=40.00 pieceWidth=30.00 contentWidth=40  line="aaa "',
    'Line 0: "aaa" width=30.00 / 40',
    'Line 1: "bbb" width=30.00 / 40',
  ])
})
