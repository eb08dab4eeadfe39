import '#ui/styles/index.css'
import { page, userEvent } from 'vitest/browser'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAppLayoutStore } from '../kit/base/appLayout.ts'
import { DisplayElementBuilder as build } from './convert/displayElementBuilder.ts'
import { openEditor, openForTyping } from './testing.ts'

beforeEach(() => page.viewport(1200, 800))
const saying = (...lines: string[]) => build.createRoot(lines.map(line => build.createBlock([build.createText(line)])))
const element = saying('Hello')

test('a text that is only read needs no editor, and saves as it came', async () => {
  const ready = vi.fn()
  const { handle, root } = await openEditor({ element, onReady: ready })
  expect(root.querySelector('.ProseMirror')?.textContent).toBe('Hello')
  expect(handle.editor).toBeNull()
  expect(handle.contentEl?.textContent).toBe('Hello')
  expect(handle.save()).toEqual(element)
  expect(ready).toHaveBeenCalledOnce()
})

test('typing changes the text, and Enter sends it', async () => {
  const send = vi.fn()
  const { handle } = await openForTyping({ element, enterToSend: true, onSend: send })
  handle.focus('end')
  await userEvent.keyboard(' there{Enter}')
  expect(send).toHaveBeenCalledOnce()
  expect(handle.save()).toEqual(saying('Hello there'))
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}you')
  expect(handle.save()).toEqual(saying('Hello there', 'you'))
  handle.clear()
  await userEvent.keyboard('{Enter}')
  expect(send).toHaveBeenCalledOnce()
})

test('a new text replaces the old one unless the user’s own must stay, and undoing brings nothing back', async () => {
  const { handle, editor, change } = await openForTyping({ element })
  await change({ element: saying('Other') })
  editor.commands.undo()
  expect(handle.save()).toEqual(saying('Other'))
  await change({ reactive: false, element: saying('Third') })
  expect(handle.save()).toEqual(saying('Other'))
  await change({ reactive: true, element: null })
  expect(editor.isEmpty).toBe(true)
  editor.commands.insertContent('sent')
  handle.clear()
  editor.commands.undo()
  expect(editor.isEmpty).toBe(true)
})

test('an empty block at the caret says what can be written', async () => {
  const { editor, root, change } = await openForTyping()
  const hints = () => [...root.querySelectorAll<HTMLElement>('.is-empty')].map(el => el.dataset.placeholder)
  expect(hints()).toEqual(['Write something, or press "/" for commands...'])
  await change({ placeholder: 'Your answer' })
  editor.commands.setDetails()
  expect(hints()).toEqual(['Write a short summary...', ''])
  editor.commands.unsetDetails()
  editor.commands.focus('end')
  expect(hints()).toEqual(['', 'Your answer'])
})

test('what floats around a text is there while it can be edited', async () => {
  const { find, change } = await openForTyping({ element })
  await vi.waitFor(() => expect(find('.block-grip')).toBeTruthy())
  await change({ simple: true })
  expect(find('.block-grip')).toBeNull()
  await change({ simple: false, editable: false })
  expect([find('.block-grip'), find('[contenteditable=true]')]).toEqual([null, null])
})

test('the grip adds a block after the one that it stands beside', async () => {
  const { find, root, handle } = await openForTyping({ element: saying('One', 'Two') })
  await userEvent.hover(root.querySelector('.tiptap p')!)
  await vi.waitFor(() => expect(find('.drag-handle')!.style.visibility).toBe(''))
  const add = find('.block-grip button')!
  await userEvent.click(add)
  await vi.waitFor(() => expect(find('.command-list')).toBeTruthy())
  await userEvent.click(add)
  await vi.waitFor(() => expect(find('.command-list')).toBeNull())
  await userEvent.click(add)
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{Enter}')
  await vi.waitFor(() => expect(find('.ProseMirror-focused')).toBeTruthy())
  await userEvent.keyboard('More')
  expect(handle.save()).toEqual(saying('One', 'More', 'Two'))
})

test('Mod-d wraps a block into a toggle list and unwraps it, and Mod-l asks for a link', async () => {
  const { handle, editor } = await openForTyping({ element })
  handle.focus('end')
  await userEvent.keyboard('{Control>}d{/Control}')
  expect(editor.isActive('details')).toBe(true)
  await userEvent.keyboard('{Control>}d{/Control}')
  expect(editor.getText().trim()).toBe('Hello')
  await userEvent.keyboard('{Control>}l{/Control}')
  expect(useAppLayoutStore().getOverlays()).toHaveLength(1)
})

test('an editor goes without a trace, also when all its text is selected', async () => {
  const [add, remove] = [vi.spyOn(document, 'addEventListener'), vi.spyOn(document, 'removeEventListener')]
  const { editor, change } = await openForTyping({ element })
  editor.view.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  await expect.poll(() => editor.view.dom.className).toContain('hideselection')
  const listening = add.mock.calls.filter(([type]) => type === 'selectionchange')
  await change({ key: 'another' })
  for (const call of listening) expect(remove).toHaveBeenCalledWith(...call)
})
