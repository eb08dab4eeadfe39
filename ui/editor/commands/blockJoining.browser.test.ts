import '#ui/styles/index.css'
import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { openForTyping, outlineOf } from '../testing.ts'

const p = (text: string) => build.createParagraph(build.createText(text))
const toggle = () => build.createDetails(build.createText('a'), [p('b'), p('c')])
const emojis = build.createParagraph([build.createText('a'), build.createStandardEmoji('🎉')])

/** Presses the key at the edge of the line that starts with "z", next to its neighbor, and then types a letter. */
async function press(key: 'Backspace' | 'Delete', content: JSONContent[], isOpen = false) {
  const { editor, root } = await openForTyping()
  editor.commands.setContent({ type: 'doc', content })
  if (isOpen) for (const arrow of root.querySelectorAll<HTMLElement>('.de-details > button')) arrow.click()
  editor.state.doc.descendants(({ text }, pos) => {
    if (text?.startsWith('z')) editor.commands.setTextSelection(key === 'Delete' ? pos + text.length : pos)
  })
  editor.view.focus()
  await userEvent.keyboard(`{${key}}x`)
  return editor
}

test.each<[string, JSONContent, boolean?]>([
  ['a closed toggle list', toggle()],
  ['an open toggle list', toggle(), true],
  ['a toggle list with a picture', build.createDetails(build.createText('a'), build.createImage({ uuid: '1' })), true],
  ['a nested list', build.createUnorderedList([build.createListItem([p('a'), build.createOrderedList(p('b'))])])],
  ['a quote', build.createBlockQuote([p('a'), p('b')])],
  ['code', build.createCodeBlock('a\nb')],
  ['a picture', build.createImage({ uuid: '1' })],
  ['emojis', emojis],
])('keeps all content next to %s on Backspace, Delete and the next letter', async (_, neighbour, isOpen) => {
  for (const line of [p('z'), build.createCodeBlock('z')])
    for (const [key, content] of [
      ['Backspace', [neighbour, line]],
      ['Delete', [line, neighbour]],
    ] as const) {
      const { doc } = (await press(key, [...content], isOpen)).state
      const partsOf = (held: typeof doc) => [...held.textBetween(0, held.content.size, '', '#').replaceAll('\n', '')]
      const before = doc.type.schema.nodeFromJSON({ type: 'doc', content })
      expect(partsOf(doc).sort()).toEqual([...partsOf(before), 'x'].sort())
    }
})

const item = build.createListItem([p('b'), build.createUnorderedList(p('c'))])
test.each<[string, 'Backspace' | 'Delete', JSONContent[], string, boolean?]>([
  [
    'joins a line with the summary of a closed toggle list',
    'Backspace',
    [toggle(), p('z')],
    'details(detailsSummary(axz) detailsContent(paragraph(b) paragraph(c)))',
  ],
  [
    'joins a line with the content of an open toggle list',
    'Backspace',
    [toggle(), p('z')],
    'details(detailsSummary(a) detailsContent(paragraph(b) paragraph(cxz)))',
    true,
  ],
  [
    'splits a code block into paragraphs',
    'Backspace',
    [p('a'), build.createCodeBlock('z\nb')],
    'paragraph(a) paragraph(xz) paragraph(b)',
  ],
  [
    'selects the picture above instead of deleting it',
    'Backspace',
    [build.createImage({ uuid: '1' }), p('z')],
    'mImage paragraph(x) paragraph(z)',
  ],
  [
    'joins the first item of a list with the line above',
    'Delete',
    [p('z'), build.createUnorderedList(item)],
    'paragraph(zxb) bulletList(listItem(paragraph bulletList(listItem(paragraph(c)))))',
  ],
])('%s', async (_, key, content, expected, isOpen) => {
  expect(outlineOf(await press(key, content, isOpen))).toBe(expected)
})

test('keeps an empty line when all lines of a list are deleted or cut', async () => {
  const { editor } = await openForTyping()
  const list = build.createUnorderedList([
    build.createListItem([p('b'), build.createOrderedList([p('c'), p('d')])]),
    p('e'),
  ])
  editor.commands.setContent({ type: 'doc', content: [p('a'), list, p('f')] })
  const before = outlineOf(editor)
  const select = (first: string, last: string) => {
    const at = (letter: string) => {
      let found = 0
      editor.state.doc.descendants(({ text }, pos) => void (text === letter && (found = pos)))
      return found
    }
    editor
      .chain()
      .focus()
      .setTextSelection({ from: at(first), to: at(last) + 1 })
      .run()
  }
  for (const [first, last] of [
    ['b', 'e'],
    ['c', 'd'],
  ] as const) {
    select(first, last)
    await userEvent.cut()
    await userEvent.paste()
    expect(outlineOf(editor)).toBe(before)
  }
  select('b', 'e')
  await userEvent.keyboard('{Backspace}x')
  expect(outlineOf(editor)).toBe('paragraph(a) paragraph(x) paragraph(f)')
})
