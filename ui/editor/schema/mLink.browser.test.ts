import { expect, test } from 'vitest'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openForTyping } from '../testing.ts'

const { createBlock, createLink, createRoot, createText } = build
const line = (...elements: ReturnType<typeof createText>[]) => createRoot([createBlock(elements)])

test.each([
  ['within the address', line(createLink('https://a.com/bcd')), [15, 16], 'X', line(createLink('https://a.com/Xcd'))],
  ['its end away', line(createLink('https://a.com/bcd')), [16, 18], '', line(createLink('https://a.com/b'))],
  [
    'the name of a link',
    line(createLink('https://a.com/b', 'here')),
    [2, 3],
    'E',
    line(createLink('https://a.com/b', 'hEre')),
  ],
] as const)('correcting %s', async (_, element, [from, to], text, expected) => {
  const { editor, handle } = await openForTyping({ element })
  editor.view.dispatch(editor.state.tr.insertText(text, from, to))
  expect(handle.save()).toEqual(expected)
})

test('a pasted link keeps its own address, and a pasted address becomes a link', async () => {
  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML('<a href="https://shop.com/item/1">shop.com</a> or a.com/b here')
  expect(handle.save()).toEqual(
    line(
      createLink('https://shop.com/item/1', 'shop.com'),
      createText(' or '),
      createLink('https://a.com/b', 'a.com/b'),
      createText(' here'),
    ),
  )
})
