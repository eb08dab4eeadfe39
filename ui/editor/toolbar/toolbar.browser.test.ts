import '#ui/styles/index.css'
import type { JSONContent } from '@tiptap/core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { eventBus } from '#ui/kit/base/eventBus.ts'
import { SOFT_KEYBOARD_LAYER_ID } from '#ui/kit/base/layers.ts'
import { mount } from '#ui/testing.ts'
import { JSONContentBuilder as build } from '../model/jsonContentBuilder.ts'
import { InlineMenuMode, MarkName } from '../model/names.ts'
import { openForTyping, outlineOf } from '../testing.ts'
import DEInlineMenu from './DEInlineMenu.vue'
import PhoneDEInlineMenu from './PhoneDEInlineMenu.vue'

const p = (text: string) => build.createParagraph(build.createText(text))
async function openWith(...content: JSONContent[]) {
  const page = await openForTyping()
  page.editor.commands.setContent({ type: 'doc', content })
  page.editor.commands.focus()
  await vi.waitFor(() => expect(page.editor.isFocused).toBe(true))
  return page
}

test('shows the bubble menu above selected text, but not above a picture', async () => {
  const { editor, find } = await openWith(p('Hello there'), build.createImage({ uuid: '1' }))
  const bubble = () => find('.de-inline-menu--bubble')
  editor.commands.setTextSelection({ from: 1, to: 6 })
  await vi.waitFor(() => expect(bubble()).not.toBeNull())
  await userEvent.click(bubble()!.querySelector('[aria-label="Bold"]')!)
  expect(editor.isActive(MarkName.Bold)).toBe(true)
  expect(editor.isFocused).toBe(true)
  editor.commands.setNodeSelection(13)
  await vi.waitFor(() => expect(bubble()).toBeNull())
  editor.commands.setTextSelection({ from: 1, to: 6 })
  await vi.waitFor(() => expect(bubble()).not.toBeNull())
  editor.commands.blur()
  await vi.waitFor(() => expect(bubble()).toBeNull())
})

test('converts selected list items to a toggle list from the bubble menu', async () => {
  const { editor, find } = await openWith(
    build.createUnorderedList([p('a'), p('b')].map(line => build.createListItem(line))),
  )
  editor.commands.setTextSelection({ from: 3, to: 9 })
  await vi.waitFor(() => expect(find('.de-inline-menu--bubble')).not.toBeNull())
  await userEvent.click(find('.de-inline-menu--bubble [aria-label="Toggle List"]')!)
  expect(outlineOf(editor)).toBe('details(detailsSummary detailsContent(paragraph(a) paragraph(b)))')
})

test.each([
  ['Bubble', ['Blockquote', 'Toggle List', 'Link', 'Undo', 'Redo'], ['Redo']],
  [
    'Chat',
    expect.arrayContaining(['Bold', 'Superscript', 'Spoiler']),
    ['Bold', 'Italic', 'Underline', 'Strikethrough', 'Code', 'Subscript', 'Superscript', 'Color', 'Redo'],
  ],
] as const)('hides or disables what code does not support (%s)', async (mode, shown, disabled) => {
  const { editor } = await openWith(build.createCodeBlock('ab'))
  const { el } = await mount(DEInlineMenu, { editor, mode: InlineMenuMode[mode] })
  const titles = (selector: string) =>
    [...el.querySelectorAll(selector)].map(button => button.getAttribute('aria-label'))
  expect(titles('.icon-button')).toEqual(shown)
  expect(titles('.icon-button:disabled')).toEqual(disabled)
})

test.each([
  ['one block', true, [p('a')]],
  ['two blocks', false, [build.createHeading(1, build.createText('a')), p('b')]],
  ['a small heading', false, [build.createHeading(4, build.createText('a'))]],
])('lets the user choose the kind of %s: %s', async (_what, offered, content) => {
  const { editor } = await openWith(...content)
  editor.commands.selectAll()
  const { el } = await mount(DEInlineMenu, { editor, mode: InlineMenuMode.Fixed })
  expect(el.querySelector('.select-menu__trigger') !== null).toBe(offered)
})

test('sets a color with one click and removes it with the next', async () => {
  const { editor } = await openWith(p('ab'))
  editor.commands.selectAll()
  const { el } = await mount(DEInlineMenu, { editor, mode: InlineMenuMode.Fixed })
  async function choose(kind: 'font' | 'background', name: string) {
    // Search only in `el`, since the bubble menu has the same button.
    el.querySelector<HTMLElement>('[aria-label="Color"]')!.click()
    const option = `.color-menu__color-option--${kind}[aria-label="${name}"]`
    await vi.waitFor(() => expect(document.querySelector(option)).not.toBeNull())
    await userEvent.click(document.querySelector(option)!)
    await vi.waitFor(() => expect(document.querySelector(option)).toBeNull())
    const { color, backgroundColor } = editor.getAttributes(MarkName.TextStyle)
    return [color, backgroundColor]
  }
  const gray = 'rgba(129, 129, 129, 0.25)'
  expect(await choose('background', 'Gray')).toEqual([null, gray])
  expect(await choose('font', 'Red')).toEqual(['rgb(255,0,0)', gray])
  expect(await choose('font', 'Red')).toEqual([null, gray])
  await choose('font', 'Blue')
  expect(await choose('font', 'Default')).toEqual([null, gray])
})

test('shows the toolbar of a phone right above its keyboard', async () => {
  const { editor, change } = await openWith(p('ab'))
  // The buttons of the bubble menu have the same names.
  await change({ disableBubbleMenu: true })
  const layer = document.createElement('div')
  layer.id = SOFT_KEYBOARD_LAYER_ID
  document.body.append(layer)
  onTestFinished(() => layer.remove())
  await mount(PhoneDEInlineMenu, { editor })
  expect(layer.childElementCount).toBe(0)
  eventBus.emit('KEYBOARD_DID_SHOW', { keyboardHeight: 300 })
  await vi.waitFor(() => {
    const bar = layer.querySelector<HTMLElement>('.soft-keyboard-layer')!
    const offset = `${window.visualViewport!.height - bar.offsetHeight}px`
    expect(bar.style.getPropertyValue('--skl-offset')).toBe(offset)
  })
  editor.commands.selectAll()
  await userEvent.click(layer.querySelector('[aria-label="Italic"]')!)
  expect(editor.isActive(MarkName.Italic)).toBe(true)
  expect(editor.isFocused).toBe(true)
  eventBus.emit('KEYBOARD_DID_HIDE', undefined)
  await vi.waitFor(() => expect(layer.childElementCount).toBe(0))
})
