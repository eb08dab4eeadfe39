import '#ui/styles/index.css'
import { Plugin } from '@tiptap/pm/state'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openForTyping, outlineOf } from '../testing.ts'

async function open(typed: string) {
  const send = vi.fn()
  const page = await openForTyping({ enterToSend: true, onSend: send })
  page.editor.commands.focus('end')
  await vi.waitFor(() => expect(page.editor.isFocused).toBe(true))
  await userEvent.keyboard(typed)
  const root = page.root
  return {
    ...page,
    send,
    titles: () => [...root.querySelectorAll('.command-list-option__title')].map(title => title.textContent),
    active: () => root.querySelector('.command-list-option--active .command-list-option__title')?.textContent,
    text: () => outlineOf(page.editor),
  }
}

test.each([
  ['/one', 'heading(x)'],
  ['a /one', 'paragraph(a ) heading(x)'],
  ['ab{ArrowLeft} /one', 'paragraph(a ) heading(x) paragraph(b)'],
  ['/quote', 'blockquote(paragraph(x))'],
  ['/bullet', 'bulletList(listItem(paragraph(x)))'],
  ['/code', 'codeBlock(x)'],
  ['/toggle', 'details(detailsSummary(x) detailsContent(paragraph))'],
  ['- /code', 'bulletList(listItem(paragraph codeBlock(x)))'],
  ['- a /quote', 'bulletList(listItem(paragraph(a ) blockquote(paragraph(x))))'],
  ['- /toggle', 'bulletList(listItem(paragraph details(detailsSummary(x) detailsContent(paragraph))))'],
])('%s and Enter gives %s', async (typed, expected) => {
  const { titles, text, send } = await open(typed)
  await vi.waitFor(() => expect(titles()).toHaveLength(1))
  await userEvent.keyboard('{Enter}x')
  expect(text()).toBe(expected)
  expect(send).not.toHaveBeenCalled()
})

test('inserts a block that is chosen in a summary after the toggle list', async () => {
  const { titles, text } = await open('/toggle{Enter}a /bullet')
  await vi.waitFor(() => expect(titles()).toHaveLength(1))
  await userEvent.keyboard('{Enter}x')
  expect(text()).toBe('details(detailsSummary(a ) detailsContent(paragraph)) bulletList(listItem(paragraph(x)))')
})

test('removes a toggle list that was just inserted with Backspace', async () => {
  const { titles, text } = await open('/toggle')
  await vi.waitFor(() => expect(titles()).toHaveLength(1))
  await userEvent.keyboard('{Enter}{Backspace}x')
  expect(text()).toBe('paragraph(x)')
})

test('wraps around with the arrow keys, and highlights and previews the option under the mouse', async () => {
  const { titles, active, find } = await open('/HEAD')
  await vi.waitFor(() => expect(titles()).toEqual(['Heading One', 'Heading Two', 'Heading Three']))
  await userEvent.keyboard('{ArrowUp}')
  expect(active()).toBe('Heading Three')
  await userEvent.keyboard('{ArrowDown}')
  expect(active()).toBe('Heading One')
  await userEvent.hover(find('.command-list-option:nth-of-type(2)')!)
  expect(active()).toBe('Heading Two')
  expect(find('.command-list-preview')!.textContent).toBe('Chapter 1A medium heading')
})

test('keeps the list open when a plugin is added to the editor', async () => {
  const { editor, titles, text } = await open('/quote')
  await vi.waitFor(() => expect(titles()).toHaveLength(1))
  editor.registerPlugin(new Plugin({}))
  expect(titles()).toHaveLength(1)
  await userEvent.keyboard('{Enter}x')
  expect(text()).toBe('blockquote(paragraph(x))')
  expect(titles()).toEqual([])
})

test('sends a text that only looks like a command', async () => {
  const { root, send, text } = await open('see /etc')
  await vi.waitFor(() => expect(root.querySelector('.command-list--empty')!.textContent).toBe('No results found.'))
  await userEvent.keyboard('{Enter}')
  expect(send).toHaveBeenCalledOnce()
  expect(text()).toBe('paragraph(see /etc)')
})

test('inserts a clicked option, and closes the list on a click outside', async () => {
  const { find, text, root } = await open('/')
  await vi.waitFor(() => expect(find('.command-list-option')).not.toBeNull())
  await userEvent.click(find('.command-list-option')!, { delay: 150 })
  await userEvent.keyboard('x /')
  await vi.waitFor(() => expect(text()).toBe('heading(x /)'))
  await vi.waitFor(() => expect(find('.command-list-option')).not.toBeNull())
  root.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await vi.waitFor(() => expect(find('.command-list')).toBeNull())
})
