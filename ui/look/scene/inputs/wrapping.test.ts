import { expect, it } from 'vitest'
import { characterIndexAtX } from './characters.ts'
import { lineIndexOfCaret, wrapTextAreaLines } from './wrapping.ts'

/** Measures each letter as 10 pixels wide. */
const context = { measureText: (text: string) => ({ width: text.length * 10 }) } as CanvasRenderingContext2D
const wrap = (text: string, width: number) =>
  wrapTextAreaLines(context, text, width).map(({ text: line, startIndex }) => [startIndex, line])

it.each([
  [
    'at a space',
    'one two',
    50,
    [
      [0, 'one'],
      [4, 'two'],
    ],
  ],
  [
    'at the space right after the last character that fits',
    'one two',
    30,
    [
      [0, 'one'],
      [4, 'two'],
    ],
  ],
  [
    'within a word that is too long',
    'abcdefgh',
    30,
    [
      [0, 'abc'],
      [3, 'def'],
      [6, 'gh'],
    ],
  ],
  [
    'after a letter that is too wide',
    'ab',
    5,
    [
      [0, 'a'],
      [1, 'b'],
    ],
  ],
  [
    'at line feeds',
    'one\n\ntwo\n',
    50,
    [
      [0, 'one'],
      [4, ''],
      [5, 'two'],
      [9, ''],
    ],
  ],
  [
    'before an emoji, never within it',
    'a😀😀',
    20,
    [
      [0, 'a'],
      [1, '😀'],
      [3, '😀'],
    ],
  ],
  [
    'a long text',
    'x'.repeat(1000),
    4000,
    [
      [0, 'x'.repeat(400)],
      [400, 'x'.repeat(400)],
      [800, 'x'.repeat(200)],
    ],
  ],
])('breaks %s', (_, text, width, lines) => {
  expect(wrap(text, width)).toEqual(lines)
})

it('finds the line of a caret', () => {
  const lines = wrapTextAreaLines(context, 'one two\n', 50)
  expect([0, 3, 4, 7, 8].map(index => lineIndexOfCaret(lines, index))).toEqual([0, 0, 1, 1, 2])
})

it('puts the caret on the nearer side of the clicked letter', () => {
  expect([0, 4, 6, 14, 16, 99].map(x => characterIndexAtX(context, 'abc', x))).toEqual([0, 0, 1, 1, 2, 3])
  expect([0, 9, 11, 99].map(x => characterIndexAtX(context, '😀', x))).toEqual([0, 0, 2, 2])
})
