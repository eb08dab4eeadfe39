import '#ui/styles/index.css'
import type { JSONContent } from '@tiptap/core'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { useAlertStore } from '#client/stores/alert.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { openForTyping, outlineOf } from '../testing.ts'
import { findNodeAtPoint } from './findNodeAtPoint.ts'

const paragraph = (text?: string) => build.createParagraph(text ? build.createText(text) : undefined)

async function openWith(...content: JSONContent[]) {
  const page = await openForTyping({ enterToSend: true })
  page.editor.commands.setContent({ type: 'doc', content })
  return { ...page, text: () => outlineOf(page.editor) }
}

const gif = 'https://gif.example/1.webp'
test.each<[string, JSONContent[], number, string]>([
  ['an empty text', [paragraph()], 1, 'mImage paragraph(x)'],
  ['the middle of a word', [paragraph('ab')], 2, 'paragraph(a) mImage paragraph(xb)'],
  ['the end', [paragraph('ab')], 3, 'paragraph(ab) mImage paragraph(x)'],
  ['a picture', [build.createImage({ uuid: '1' })], 0, 'mImage mImage paragraph(x)'],
  ['a quote', [build.createBlockQuote(paragraph('ab'))], 4, 'blockquote(paragraph(ab) mImage paragraph(x))'],
  ['code', [build.createCodeBlock('ab')], 2, 'codeBlock(a) mImage codeBlock(xb)'],
  [
    'a summary',
    [build.createDetails(build.createText('ab'))],
    4,
    'details(detailsSummary(ab) detailsContent(paragraph)) mImage paragraph(x)',
  ],
])('puts the caret below a picture that is inserted at %s', async (_place, content, caret, expected) => {
  const { editor, text } = await openWith(...content)
  if (editor.state.doc.nodeAt(caret)?.type.name === 'mImage') editor.commands.setNodeSelection(caret)
  else editor.commands.setTextSelection(caret)
  editor.commands.insertGif(gif)
  editor.view.dispatch(editor.state.tr.insertText('x'))
  expect(text()).toBe(expected)
})

const unsupported = { type: 'unsupportedElement', attrs: { element: null } }
test.each([
  ['a picture', build.createImage({ customSource: gif })],
  ['an unsupported element', unsupported],
])('inserts typed and pasted text below %s that is selected', async (_what, block) => {
  const { editor, text } = await openWith(block, paragraph('b'))
  const select = () => {
    editor.commands.setNodeSelection(0)
    editor.view.focus()
  }
  select()
  await userEvent.keyboard('xy')
  expect(text()).toBe(`${block.type} paragraph(xy) paragraph(b)`)
  select()
  editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { key: 'k', keyCode: 229 }))
  expect(text()).toBe(`${block.type} paragraph paragraph(xy) paragraph(b)`)
  editor.commands.undo()
  select()
  editor.view.pasteText('one')
  expect(text()).toBe(`${block.type} paragraph(one) paragraph(xy) paragraph(b)`)
  select()
  await userEvent.keyboard('{Backspace}')
  expect(text()).toBe('paragraph(one) paragraph(xy) paragraph(b)')
})

test('opens a toggle list, and sends nothing, when Enter is pressed on its arrow', async () => {
  const send = vi.fn()
  const { editor, find } = await openForTyping({ enterToSend: true, onSend: send })
  editor.commands.setContent({ type: 'doc', content: [build.createDetails(build.createText('a'))] })
  find('.de-details > button')!.focus()
  await userEvent.keyboard('{Enter}')
  expect(find('.de-details')!.classList).toContain('is-open')
  expect(send).not.toHaveBeenCalled()
})

test('moves the caret into visible text when a toggle list is opened or closed', async () => {
  const { text, find } = await openWith(build.createDetails(build.createText('a'), paragraph('b')), paragraph('c'))
  const arrow = find('.de-details > button')!
  for (const letter of ['x', 'y']) {
    await userEvent.click(arrow)
    await userEvent.keyboard(letter)
  }
  expect(text()).toBe('details(detailsSummary(ay) detailsContent(paragraph(bx))) paragraph(c)')
})

test('converts several lines to one code block and back', async () => {
  const { editor, text } = await openWith(paragraph('a'), paragraph('b'), paragraph('c'), paragraph('d'))
  editor.commands.setTextSelection({ from: 2, to: 8 })
  editor.commands.toggleCodeBlock()
  expect(text()).toBe('codeBlock(a\nb\nc) paragraph(d)')
  editor.commands.toggleCodeBlock()
  expect(text()).toBe('paragraph(a) paragraph(b) paragraph(c) paragraph(d)')
})

test.each([
  ['```npm test', 'codeBlock(npm test)'],
  ['```js{Shift>}{Enter}{/Shift}a', 'codeBlock(a)'],
  ['```{Enter}a', 'codeBlock(a)'],
])('starts a code block with %j', async (typed, expected) => {
  const { editor, text } = await openWith(paragraph())
  editor.view.focus()
  await userEvent.keyboard(typed)
  expect(text()).toBe(expected)
})

test('keeps the lines of code and the emojis of other blocks when both are selected', async () => {
  const emoji = build.createParagraph(build.createStandardEmoji('🎉'))
  const { editor, text } = await openWith(build.createCodeBlock('a\nb'), emoji)
  editor.commands.setTextSelection({ from: 1, to: 7 })
  editor.view.focus()
  await userEvent.keyboard('{Tab}')
  expect(text()).toBe('codeBlock(a\nb) paragraph(standardEmoji)')
  editor.commands.toggleHeading({ level: 1 })
  expect(text()).toBe('heading(a) heading(b) heading(standardEmoji)')
})

test.each([
  ['ArrowRight', 'a', 'b'],
  ['ArrowLeft', 'א', 'ב'],
])('moves the caret past an emoji with %s, so that the next letter does not replace it', async (key, before, after) => {
  const emoji = build.createStandardEmoji('🎉')
  const { editor, text } = await openWith(
    build.createParagraph([build.createText(before), emoji, build.createText(after)]),
  )
  editor.commands.setTextSelection(2)
  editor.view.focus()
  await userEvent.keyboard(`{${key}}x`)
  expect(text()).toBe(`paragraph(${before} standardEmoji x${after})`)
})

test('places the caret next to a clicked emoji', async () => {
  // Not at the very start: right after focusing, ProseMirror ignores a caret there, since browsers set one themselves.
  const line = [build.createText('a'), build.createCustomEmoji(1), build.createText('b')]
  const { editor, find } = await openWith(build.createParagraph(line))
  for (const [x, side] of [
    [2, 2],
    [18, 3],
  ] as const) {
    editor.commands.setTextSelection(4)
    editor.view.focus()
    await userEvent.click(find('.custom-emoji')!, { position: { x, y: 10 } })
    await expect.poll(() => editor.state.selection.from).toBe(side)
  }
})

test('reveals all parts of a spoiler with several formats while the caret is in it', async () => {
  const [bold, plain] = [build.applyBold(build.createText('b')), build.createText('c')].map(build.applySpoiler)
  const { editor, root } = await openWith(
    build.createParagraph([build.createText('a'), bold!, plain!, build.createText('d')]),
  )
  const states = () => [...root.querySelectorAll<HTMLElement>('.spoiler')].map(({ dataset }) => dataset.state)
  for (const [caret, state] of [
    [3, 'visible'],
    [5, 'hidden'],
    [4, 'visible'],
  ] as const) {
    editor.commands.setTextSelection(caret)
    editor.view.focus()
    await vi.waitFor(() => expect(new Set(states())).toEqual(new Set([state])))
  }
})

test('duplicates the innermost block', async () => {
  const { editor, text } = await openWith(build.createUnorderedList(paragraph('ab')))
  editor.commands.setTextSelection(4)
  expect(editor.commands.duplicateNode()).toBe(true)
  expect(text()).toBe('bulletList(listItem(paragraph(ab) paragraph(ab)))')
  editor.commands.selectAll()
  expect(editor.commands.duplicateNode()).toBe(false)
})

test('pastes pictures in order, and none of them if one file is not a picture', async () => {
  const { editor, text } = await openWith(paragraph())
  const paste = (...types: string[]) => {
    const clipboardData = new DataTransfer()
    for (const type of types) clipboardData.items.add(new File(['x'], type, { type }))
    const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
    editor.view.dom.dispatchEvent(event)
    return event.defaultPrevented
  }
  expect(paste('image/png', 'application/pdf')).toBe(true)
  expect(text()).toBe('paragraph')
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Upload Error'])
  paste('image/png', 'image/gif')
  const files = editor.getJSON().content.map(({ attrs }) => (attrs?.file as File | undefined)?.type)
  expect(files).toEqual(['image/png', 'image/gif', undefined])
  // Without a signed-in user, both uploads fail. Wait for that, so that they don't fail during the next test.
  await expect.poll(() => useAlertStore().alerts).toHaveLength(3)
})

test('inserts dropped pictures below the line under the pointer, and skips other files', async () => {
  const { editor, text } = await openWith(paragraph('ab'), paragraph('cd'))
  const dataTransfer = new DataTransfer()
  for (const type of ['image/png', 'text/plain']) dataTransfer.items.add(new File(['x'], type, { type }))
  const { left, bottom } = editor.view.coordsAtPos(2)
  const place = { clientX: left, clientY: bottom - 5 }
  const drop = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true, ...place })
  editor.view.dom.dispatchEvent(drop)
  expect(text()).toBe('paragraph(ab) mImage paragraph(cd)')
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Upload Error'])
})

test('finds the block at the height of a point', async () => {
  const bold = build.applyBold(build.createText('ab'))
  const { editor } = await openWith(build.createParagraph(bold), build.createImage({ uuid: '1' }), paragraph('cd'))
  ;(editor.view.dom.children[1] as HTMLElement).style.height = '20px'
  const found = [...editor.view.dom.children].map(element => {
    const { top, height } = element.getBoundingClientRect()
    const { resultNode, pos } = findNodeAtPoint(editor, 1, top + height / 2)
    return [resultNode?.type.name, pos]
  })
  expect(found).toEqual([
    ['paragraph', 1],
    ['mImage', 4],
    ['paragraph', 6],
  ])
})

test.each<[string, JSONContent, number, string]>([
  ['splits a paragraph', paragraph('ab'), 2, 'paragraph(a) paragraph(xb)'],
  [
    'starts the next list item',
    build.createUnorderedList(paragraph('ab')),
    5,
    'bulletList(listItem(paragraph(ab)) listItem(paragraph(x)))',
  ],
  [
    'leaves a list from an empty item',
    build.createUnorderedList([paragraph('ab'), paragraph()]),
    9,
    'bulletList(listItem(paragraph(ab))) paragraph(x)',
  ],
  [
    'leaves a quote from an empty line',
    build.createBlockQuote([paragraph('ab'), paragraph()]),
    6,
    'blockquote(paragraph(ab)) paragraph(x)',
  ],
  ['adds a line of code', build.createCodeBlock('ab'), 2, 'codeBlock(a\nxb)'],
  [
    'leaves a summary',
    build.createDetails(build.createText('ab')),
    4,
    'details(detailsSummary(ab) detailsContent(paragraph)) paragraph(x)',
  ],
])('Shift+Enter %s when Enter sends', async (_what, content, caret, expected) => {
  const { editor, text } = await openWith(content)
  editor.commands.setTextSelection(caret)
  editor.view.focus()
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}x')
  expect(text()).toBe(expected)
})
