import '#ui/styles/index.css'
import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { BlockIdentifier as Kind } from '../model/names.ts'
import { openForTyping, outline, outlineOf } from '../testing.ts'
import { blockKind, deleteBlock, duplicateBlock, setBlockKind } from './blocks.ts'

const p = (text: string) => build.createParagraph(build.createText(text))

/** Opens a document. `at` returns the position of the text that starts with a string. */
async function openWith(...content: JSONContent[]) {
  const { editor } = await openForTyping()
  editor.commands.setContent({ type: 'doc', content })
  return {
    editor,
    text: () => outlineOf(editor),
    at(searched: string) {
      let found = -1
      editor.state.doc.descendants((node, pos) => void (node.text?.startsWith(searched) && (found = pos)))
      return found
    },
  }
}
const quote = () => build.createBlockQuote([p('a'), p('b'), p('c')])
const toggle = () => build.createDetails(build.createText('a'), [p('b'), p('c')])

const heading = () => build.createHeading(1, build.createText('b'))
const code = () => build.createCodeBlock('b\nc')
const emojis = () => build.createParagraph([build.createText('b'), build.createStandardEmoji('🎉')])
const list = () => build.createUnorderedList([build.createListItem(p('a')), build.createListItem(p('b'))])
const itemAboveList = () => {
  const item = build.createListItem([p('b'), build.createUnorderedList(p('c'))])
  return build.createUnorderedList(build.createListItem([p('a'), build.createUnorderedList(item)]))
}

test.each<[string, () => JSONContent, Kind, string]>([
  ['a paragraph', () => p('b'), Kind.HeadingTwo, 'heading(b)'],
  ['a paragraph', () => p('b'), Kind.Details, 'details(detailsSummary detailsContent(paragraph(b)))'],
  ['a heading', heading, Kind.Text, 'paragraph(b)'],
  ['a heading', heading, Kind.BulletedList, 'bulletList(listItem(paragraph(b)))'],
  ['part of a toggle list', toggle, Kind.HeadingTwo, 'paragraph(a) heading(b) paragraph(c)'],
  ['part of a toggle list', toggle, Kind.Blockquote, 'paragraph(a) blockquote(paragraph(b)) paragraph(c)'],
  ['part of a toggle list', toggle, Kind.Details, outline(toggle())],
  ['part of a quote', quote, Kind.Text, 'blockquote(paragraph(a)) paragraph(b) blockquote(paragraph(c))'],
  ['part of a quote', quote, Kind.Blockquote, outline(quote())],
  ['part of a list', list, Kind.NumberedList, 'orderedList(listItem(paragraph(a)) listItem(paragraph(b)))'],
  ['part of a list', list, Kind.HeadingOne, 'bulletList(listItem(paragraph(a))) heading(b)'],
  [
    'an item with a nested list',
    itemAboveList,
    Kind.HeadingOne,
    'bulletList(listItem(paragraph(a))) heading(b) bulletList(listItem(paragraph(c)))',
  ],
  [
    'an item with a nested list',
    itemAboveList,
    Kind.Blockquote,
    'bulletList(listItem(paragraph(a))) blockquote(paragraph(b)) bulletList(listItem(paragraph(c)))',
  ],
  [
    'an item with a nested list',
    itemAboveList,
    Kind.NumberedList,
    'bulletList(listItem(paragraph(a) orderedList(listItem(paragraph(b) bulletList(listItem(paragraph(c)))))))',
  ],
  [
    'an item in a toggle list',
    () => build.createDetails(build.createText('s'), itemAboveList()),
    Kind.HeadingOne,
    'paragraph(s) bulletList(listItem(paragraph(a))) heading(b) bulletList(listItem(paragraph(c)))',
  ],
  [
    'code in an item',
    () => build.createUnorderedList(build.createListItem([p('a'), code()])),
    Kind.Blockquote,
    'bulletList(listItem(paragraph(a) blockquote(codeBlock(b\nc))))',
  ],
  ['code', code, Kind.Text, 'paragraph(b) paragraph(c)'],
  ['code', code, Kind.HeadingOne, 'heading(b) heading(c)'],
  ['code', code, Kind.NumberedList, 'orderedList(listItem(paragraph(b)) listItem(paragraph(c)))'],
  ['a line with an emoji', emojis, Kind.CodeBlock, 'codeBlock(b🎉)'],
  ['part of a list', list, Kind.Blockquote, 'bulletList(listItem(paragraph(a))) blockquote(paragraph(b))'],
])('converts %s to another kind of block (%#)', async (_what, content, kind, expected) => {
  const { editor, text, at } = await openWith(p('x'), content(), p('y'))
  setBlockKind(editor, kind, at('b'))
  expect(text()).toBe(`paragraph(x) ${expected} paragraph(y)`)
})

test.each([
  ['d', 'bulletList(listItem(paragraph(a))) details(detailsSummary(x) detailsContent(paragraph(b)))'],
  ['{Alt>}1{/Alt}', 'bulletList(listItem(paragraph(a))) heading(xb)'],
])('takes an item with a nested list out of its list with Ctrl+%s', async (key, expected) => {
  const { editor, text, at } = await openWith(itemAboveList())
  editor.chain().focus().setTextSelection(at('b')).run()
  await expect.poll(() => editor.view.hasFocus()).toBe(true)
  await userEvent.keyboard(`{Control>}${key}{/Control}x`)
  expect(text()).toBe(`${expected} bulletList(listItem(paragraph(c)))`)
})

test.each([
  [Kind.Blockquote, 'blockquote(mImage)'],
  [Kind.Details, 'details(detailsSummary detailsContent(mImage))'],
  [Kind.HeadingOne, 'mImage'],
])('wraps a picture in a quote or a toggle list, and ignores other kinds (%#)', async (kind, expected) => {
  const { editor, text } = await openWith(p('a'), picture())
  setBlockKind(editor, kind, 3)
  expect(text()).toBe(`paragraph(a) ${expected}`)
})

test('keeps a list as a list when it is taken out of its quote', async () => {
  const { editor, text, at } = await openWith(build.createBlockQuote([p('x'), list()]))
  editor.chain().setTextSelection(at('b')).toggleBlockquote().run()
  expect(text()).toBe(`blockquote(paragraph(x)) ${outline(list())}`)
})

test('wraps everything selected in a single quote, even when the command runs twice', async () => {
  const { editor, text } = await openWith(p('a'), p('b'))
  editor.commands.selectAll()
  for (const _ of [1, 2]) editor.commands.toggleBlockquote()
  expect(text()).toBe('blockquote(paragraph(a) paragraph(b))')
})

test('converts the summary of a toggle list to a heading', async () => {
  const { editor, text, at } = await openWith(toggle())
  setBlockKind(editor, Kind.HeadingOne, at('a'))
  expect(text()).toBe('heading(a) paragraph(b) paragraph(c)')
})

test('extends a text selection by a line and a block selection by a block with Shift and an arrow key', async () => {
  const { editor } = await openWith(p('one'), p('two'), p('three'))
  const selected = () => editor.state.doc.textBetween(editor.state.selection.from, editor.state.selection.to, ' ')
  editor.chain().focus().setTextSelection(2).run()
  await userEvent.keyboard('{Shift>}{ArrowDown}{/Shift}')
  await expect.poll(selected).toBe('ne t')
  await userEvent.keyboard('{Control>}a{/Control}{Shift>}{ArrowUp}{/Shift}')
  await expect.poll(selected).toBe('one two')
})

test('returns the kind of a single selected block, and null for several blocks or a small heading', async () => {
  const { editor } = await openWith(build.createHeading(4, build.createText('a')), quote(), p('d'))
  const kinds = [
    [1, 1],
    [5, 10],
    [5, 16],
    [16, 16],
  ].map(([from, to]) => {
    editor.commands.setTextSelection({ from: from!, to: to! })
    return blockKind(editor)
  })
  expect(kinds).toEqual([null, Kind.Blockquote, null, Kind.Text])
})

const picture = () => build.createImage({ uuid: '1' })
const shortQuote = () => build.createBlockQuote(p('b'))
test.each<[string, () => JSONContent, number, string, string]>([
  ['a paragraph', () => p('b'), 4, 'paragraph(b) paragraph(b)', ''],
  ['a picture', picture, 3, 'mImage mImage', ''],
  [
    'a part of a quote',
    quote,
    8,
    outline(quote()).replace('(b)', '(b) paragraph(b)'),
    'blockquote(paragraph(a) paragraph(c)) ',
  ],
  ['a toggle list', toggle, 5, `${outline(toggle())} ${outline(toggle())}`, ''],
  ['a quote with one part', shortQuote, 5, 'blockquote(paragraph(b) paragraph(b))', ''],
])('duplicates and deletes %s', async (_what, content, pos, twice, deleted) => {
  const { editor, text } = await openWith(p('x'), content(), p('y'))
  const before = editor.getJSON()
  duplicateBlock(editor, pos)
  expect(text()).toBe(`paragraph(x) ${twice} paragraph(y)`)
  editor.commands.setContent(before)
  deleteBlock(editor, pos)
  expect(text()).toBe(`paragraph(x) ${deleted}paragraph(y)`)
})

test('deletes a whole list, even while a word in it is selected', async () => {
  const { editor, text, at } = await openWith(p('x'), list(), p('y'))
  editor.commands.setTextSelection({ from: at('b'), to: at('b') + 1 })
  deleteBlock(editor, at('b'))
  expect(text()).toBe('paragraph(x) paragraph(y)')
})
