import '#ui/styles/index.css'
import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { openForTyping, outlineOf } from '../testing.ts'

const p = (text: string) => build.createParagraph(build.createText(text))
const toggle = () => build.createDetails(build.createText('a'), [p('b'), p('c')])
const emojis = build.createParagraph([build.createText('a'), build.createStandardEmoji('🎉')])

/** Presses the key at the edge of the line that begins with "z", where it meets its neighbour, and then a letter. */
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
  ['a list in a list', build.createUnorderedList([build.createListItem([p('a'), build.createOrderedList(p('b'))])])],
  ['a quote', build.createBlockQuote([p('a'), p('b')])],
  ['code', build.createCodeBlock('a\nb')],
  ['a picture', build.createImage({ uuid: '1' })],
  ['emojis', emojis],
])('neither key loses anything beside %s, nor does the next letter', async (_, neighbour, isOpen) => {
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
    'a line goes on in the summary above',
    'Backspace',
    [toggle(), p('z')],
    'details(detailsSummary(axz) detailsContent(paragraph(b) paragraph(c)))',
  ],
  [
    'a line goes on in the open text above',
    'Backspace',
    [toggle(), p('z')],
    'details(detailsSummary(a) detailsContent(paragraph(b) paragraph(cxz)))',
    true,
  ],
  [
    'code becomes lines',
    'Backspace',
    [p('a'), build.createCodeBlock('z\nb')],
    'paragraph(a) paragraph(xz) paragraph(b)',
  ],
  [
    'a picture is selected first',
    'Backspace',
    [build.createImage({ uuid: '1' }), p('z')],
    'mImage paragraph(x) paragraph(z)',
  ],
  [
    'the first item of a list joins the line above',
    'Delete',
    [p('z'), build.createUnorderedList(item)],
    'paragraph(zxb) bulletList(listItem(paragraph bulletList(listItem(paragraph(c)))))',
  ],
])('%s', async (_, key, content, expected, isOpen) => {
  expect(outlineOf(await press(key, content, isOpen))).toBe(expected)
})

test('a list of which all lines are deleted or cut leaves one for what comes next', async () => {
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
