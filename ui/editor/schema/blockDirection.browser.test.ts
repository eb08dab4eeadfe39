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

test('bullets, bars and arrows stand where the text begins, written and read', async () => {
  for (const { root } of [await openForTyping({ element }), await openEditor({ element })])
    expect(
      [...root.querySelectorAll('li, blockquote, .de-details')].map(side => getComputedStyle(side).direction),
    ).toEqual(['ltr', 'rtl', 'ltr', 'rtl', 'rtl'])
})

test('code ends with its signs, also within a line from right to left or below it', async () => {
  const { root } = await openEditor({
    // As a message has it.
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

test('a line stays where it is while the caret is in it', async () => {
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
