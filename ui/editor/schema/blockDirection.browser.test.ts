import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openEditor, openForTyping } from '../testing.ts'

const line = (text: string) => build.createBlock([build.createText(text)])
const element = build.createRoot([
  build.createUnorderedList([line('one'), line('שתיים'), build.createUnorderedList([line('inner')])]),
  build.createBlockQuotes([line('ציטוט')]),
  build.createCodeBlock('קוד\nconst a = 1'),
  build.createDetails([build.createText('עוד')], [line('inner')]),
])

test('puts bullets, bars and arrows on the side where the text starts, editable or not', async () => {
  for (const { root } of [await openForTyping({ element }), await openEditor({ element })])
    expect(
      [...root.querySelectorAll('li, blockquote, .de-details')].map(side => getComputedStyle(side).direction),
    ).toEqual(['ltr', 'rtl', 'ltr', 'rtl', 'rtl'])
})

test('keeps the punctuation at the end of code, also within or below a right-to-left line', async () => {
  const { root } = await openEditor({
    // Messages have this attribute.
    dir: 'auto',
    element: build.createRoot([
      build.createBlock([build.createText('הרץ '), build.createInlineCode('a;')]),
      build.createCodeBlock('a;'),
    ]),
  })
  const leftOf = (code: Element, at: number) => {
    const range = document.createRange()
    range.setStart(code.firstChild!, at)
    range.setEnd(code.firstChild!, at + 1)
    return range.getBoundingClientRect().left
  }
  const isInOrder = (code: Element) => leftOf(code, 1) > leftOf(code, 0)
  expect([...root.querySelectorAll('code')].map(isInOrder)).toEqual([true, true])
})

test('keeps the position of a line when the caret moves into it', async () => {
  const { editor, root } = await openForTyping({ element })
  const lines = [...root.querySelectorAll('.tiptap :is(p, code)')]
  const ends = () =>
    lines.map(line => {
      const range = document.createRange()
      range.selectNodeContents(line)
      return range.getBoundingClientRect().right
    })
  const before = ends()
  for (const line of lines) {
    editor.commands.setTextSelection(editor.view.posAtDOM(line, 0))
    expect(ends()).toEqual(before)
  }
})
