import '#ui/styles/index.css'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type * as P from '#protocol'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { focusText } from '../commands/focusText.ts'
import { LookElementBuilder as build } from '../convert/lookElementBuilder.ts'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { BlockIdentifier } from '../model/names.ts'
import { SLASH_COMMAND_ITEMS } from '../slash/items.ts'
import { openForTyping, outlineOf } from '../testing.ts'

beforeEach(() => page.viewport(1200, 800))
const openLook = () => openForTyping({ vocabulary: 'look' })

const OFFERED = SLASH_COMMAND_ITEMS.filter(
  ({ identifier }) => identifier !== BlockIdentifier.Image && identifier !== BlockIdentifier.Gif,
).map(({ title }) => title)
test('offers neither pictures nor links in the text of a look', async () => {
  const { editor, find, root } = await openLook()
  focusText(editor)
  const titles = () => [...root.querySelectorAll('.command-list-option__title')].map(title => title.textContent)
  await vi.waitFor(() => expect(find('.block-grip')).toBeTruthy())
  await userEvent.keyboard('/')
  await vi.waitFor(() => expect(titles()).toEqual(OFFERED))
  await userEvent.keyboard('{Backspace}www.mirevo.example and')
  await userEvent.hover(root.querySelector('.tiptap p')!)
  await userEvent.click(find('.block-grip button')!)
  await vi.waitFor(() => expect(titles()).toEqual(OFFERED))
  await userEvent.keyboard('{Escape}{Control>}al{/Control}')
  await vi.waitFor(() => expect(find('.de-inline-menu--bubble')).not.toBeNull())
  expect(find('.de-inline-menu--bubble [aria-label="Link"]')).toBeNull()
  expect(useAppLayoutStore().getOverlays()).toHaveLength(0)
  expect(find('.tiptap a')).toBeNull()
})

const picture = '<img data-uuid="00000000-0000-4000-8000-000000000000">'
test.each([
  ['a link', '<a href="https://mirevo.example">here</a>', 'paragraph(here)'],
  ['an address', 'https://mirevo.example', 'paragraph(https://mirevo.example)'],
  ['an older emoji', '<span data-emoji-name="🎉">🎉</span>', 'paragraph(🎉)'],
  ['an emoji of another chat', '<img src="https://emoji.example/1.png" alt="👍🏽">', 'paragraph(👍🏽)'],
  ['a mention', '<span data-type="mention" data-id="1">@Ada</span>', 'paragraph(@Ada)'],
  ['a picture beside words', `<p>one</p>${picture}<p>two</p>`, 'paragraph(one) paragraph(two)'],
])('pastes %s into a look as text or not at all', async (_what, html, expected) => {
  const { editor } = await openLook()
  editor.view.pasteHTML(html)
  expect(outlineOf(editor)).toBe(expected)
})

function clipboardOf(what: File | string) {
  const data = new DataTransfer()
  if (typeof what === 'string') data.setData('text/html', what)
  else data.items.add(what)
  return new ClipboardEvent('paste', { clipboardData: data, bubbles: true, cancelable: true })
}
const refusal = "Pictures can't be added here"
test.each([
  ['a file', new File(['x'], 'a.png', { type: 'image/png' }), [refusal]],
  ['a picture', picture, [refusal]],
  ['a group', '<p data-pm-slice="1 1 []"><span data-group-id="4"></span></p>', []],
])("keeps the selected words when %s that a look can't contain is pasted over them", async (_what, what, told) => {
  const { editor } = await openLook()
  editor.commands.setContent(json.createParagraph(json.createText('words')))
  editor.commands.selectAll()
  editor.view.dom.dispatchEvent(clipboardOf(what))
  expect(outlineOf(editor)).toBe('paragraph(words)')
  expect(useAlertStore().alerts.map(({ body }) => body)).toEqual(told)
})

test('keeps an emoji that is pasted into a look', async () => {
  const { editor, handle } = await openLook()
  editor.commands.setContent(json.createParagraph(json.createText('words')))
  editor.commands.selectAll()
  editor.view.pasteHTML('<p data-pm-slice="1 1 []"><span data-emoji-id="3">:balloon:</span></p>')
  editor.commands.insertContent('typed')
  const line = build.createBlock([build.createEmoji(3), build.createText('typed')])
  expect((handle.saveAsLook().value as P.Look.Display).elements!.values).toEqual([line])
})
