import { expect, it } from 'vitest'
import { createInputState, type TextAreaInputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import type { SceneNode } from '../sceneNode.ts'
import { textAreaSelectionAfter } from './textArea.ts'

/** Measures each letter as 10 pixels wide, so that five fit in a line. */
const context = { measureText: (text: string) => ({ width: text.length * 10 }) } as CanvasRenderingContext2D
const node = { lastContentWidth: 66, lastContentHeight: 200 } as SceneNode
const LINES = ['one', 'two', 'abcde', 'fgh', 'xy']
const [two, abcde, fgh, xy] = [4, 8, 13, 17]
const text = `${LINES[0]} ${LINES[1]} ${LINES[2]}${LINES[3]}\n${LINES[4]}`

it.each([
  ['to the end of a line, not to the start of the next', fgh + 1, 'ArrowUp End ArrowUp End', two + 3],
  ['back to the start of a line that ends within a word', abcde + 1, 'End Home', abcde],
  ['down from the end of a line that ends within a word', abcde + 1, 'End ArrowDown', fgh + 3],
  ['back to its column after a shorter line', abcde + 4, 'ArrowDown ArrowDown ArrowUp ArrowUp', abcde + 4],
  ['from the first line to the start of the text', two + 1, 'ArrowUp ArrowUp', 0],
  ['from the last line to the end of the text', fgh + 1, 'ArrowDown ArrowDown', xy + 2],
  ['by the number of visible rows', 1, 'PageDown', fgh + 1],
])('moves the caret %s', (_, start, keys, end) => {
  let state = { ...createInputState(InputKind.TextArea), text } as TextAreaInputState
  let index = start
  for (const key of keys.split(' ')) {
    state = { ...state, selectionStart: index, selectionEnd: index }
    index = textAreaSelectionAfter(context, node, state, { key, shiftKey: false })!.caretIndex
  }
  expect(index).toBe(end)
})

it('extends a selection by lines, and ignores other keys', () => {
  const selection = { selectionStart: two, selectionEnd: fgh, selectionDirection: 'backward' as const }
  const state = { ...createInputState(InputKind.TextArea), text, ...selection } as TextAreaInputState
  const after = (key: string, shiftKey = true) => textAreaSelectionAfter(context, node, state, { key, shiftKey })
  expect(after('ArrowUp')).toEqual({ caretIndex: 0, from: fgh })
  expect(after('End', false)).toEqual({ caretIndex: fgh + 3, from: fgh + 3 })
  expect(after('ArrowLeft')).toBeNull()
})
