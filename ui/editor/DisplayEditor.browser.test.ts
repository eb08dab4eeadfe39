import '#ui/styles/index.css'
import { page, userEvent } from 'vitest/browser'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import * as P from '#protocol'
import { requesterOf } from '#client/testing.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useAppLayoutStore } from '../kit/base/appLayout.ts'
import { DisplayElementBuilder as build } from './convert/displayElementBuilder.ts'
import { openEditor, openForTyping, outlineOf } from './testing.ts'

beforeEach(() => page.viewport(1200, 800))
const saying = (...lines: string[]) => build.createRoot(lines.map(line => build.createBlock([build.createText(line)])))
const element = saying('Hello')

test('shows a read-only text without creating an editor, and saves it unchanged', async () => {
  const ready = vi.fn()
  const { handle, root } = await openEditor({ element, onReady: ready })
  expect(root.querySelector('.ProseMirror')?.textContent).toBe('Hello')
  expect(handle.editor).toBeNull()
  expect(handle.contentEl?.textContent).toBe('Hello')
  expect(handle.save()).toEqual(element)
  expect(ready).toHaveBeenCalledOnce()
})

test('sends the text on Enter unless it is empty, and starts a new paragraph on Shift+Enter', async () => {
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

test('replaces the text with a new `element` if `reactive`, and undo does not restore the old text', async () => {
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

test('shows a placeholder in the empty block at the caret', async () => {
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

test('shows the block grip only while the text is editable and not `simple`', async () => {
  const { find, change } = await openForTyping({ element })
  await vi.waitFor(() => expect(find('.block-grip')).toBeTruthy())
  await change({ simple: true })
  expect(find('.block-grip')).toBeNull()
  await change({ simple: false, editable: false })
  expect([find('.block-grip'), find('[contenteditable=true]')]).toEqual([null, null])
})

async function showGrip(find: (selector: string) => HTMLElement | null) {
  await userEvent.hover(find('.tiptap p')!)
  await vi.waitFor(() => expect(find('.drag-handle')!.style.visibility).toBe(''))
}

test('keeps the whole grip inside the editor with a larger font size', async () => {
  document.documentElement.style.fontSize = '24px'
  onTestFinished(() => document.documentElement.removeAttribute('style'))
  const { el, find } = await openForTyping({ element: saying('One') })
  await showGrip(find)
  expect(find('.block-grip')!.getBoundingClientRect().left).toBeGreaterThan(el.getBoundingClientRect().left)
})

test('sets drag data when a block is dragged by its grip, since some browsers drop nothing without it', async () => {
  const { find } = await openForTyping({ element: saying('One') })
  await showGrip(find)
  const dataTransfer = new DataTransfer()
  find('.drag-handle')!.dispatchEvent(new DragEvent('dragstart', { dataTransfer }))
  await vi.waitFor(() => expect(dataTransfer.types).toEqual(['text/plain']))
})

test('undoes a move by the grip with Mod-z, and puts the caret at the end of the moved block', async () => {
  const { editor, find } = await openForTyping({ element: saying('One', 'Two') })
  await showGrip(find)
  await userEvent.dragAndDrop(find('.block-grip__handle')!, find('.ProseMirror p:last-child')!, {
    targetPosition: { x: 20, y: 18 },
  })
  await vi.waitFor(() => expect(outlineOf(editor)).toBe('paragraph(Two) paragraph(One)'))
  await vi.waitFor(() => expect(find('.ProseMirror-focused')).toBeNull())
  await userEvent.keyboard('{Control>}z{/Control}')
  await vi.waitFor(() => expect(find('.ProseMirror-focused')).toBeTruthy())
  await userEvent.keyboard('!')
  expect(outlineOf(editor)).toBe('paragraph(One!) paragraph(Two)')
})

test('inserts a block after the one next to the grip', async () => {
  const { find, handle } = await openForTyping({ element: saying('One', 'Two') })
  await showGrip(find)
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

test('starts a new line next to the grip when a picker is opened there, and not at the caret', async () => {
  const { find, handle } = await openForTyping({ element: saying('One', 'Two') })
  handle.focus('end')
  await showGrip(find)
  await userEvent.click(find('.block-grip button')!)
  await userEvent.click(page.getByText('Emoji'))
  await vi.waitFor(() => expect(find('.reactables-selector')).not.toBeNull())
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(find('.ProseMirror-focused')).not.toBeNull())
  await userEvent.keyboard('x')
  expect(handle.save()).toEqual(saying('One', 'x', 'Two'))
})

test.each([
  ['line', build.createBlock([build.createText('Two')])],
  ['picture', build.createUploadedImage('1')],
])('deletes the %s next to the grip, also inside a quote', async (_, middle) => {
  const [one, three] = ['One', 'Three'].map(line => build.createBlock([build.createText(line)]))
  const quote = build.createBlockQuotes([one!, middle, three!])
  const { find, editor } = await openForTyping({ element: build.createRoot([quote]) })
  await showGrip(find)
  await userEvent.click(find('.block-grip__handle')!)
  await userEvent.click(page.getByText('Delete Block'))
  expect(outlineOf(editor)).toBe('blockquote(paragraph(One) paragraph(Three))')
})

test('inserts a picked emoji into a code block as text', async () => {
  const { editor, find } = await openForTyping()
  useAuthStore().requester = requesterOf(1)
  const account = useAccountStore().setAccount(new P.Account.Account({ id: new P.Id.AccountId(1) }), null)
  account.recentEmojiIds = [3]
  const kind = P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('🙂'))
  const creator = P.Auth.Creator.AccountId(new P.Id.AccountId(1))
  const reactables = useReactablesStore()
  reactables.setEmoji(new P.Emoji.Emoji({ id: new P.Id.EmojiId(3), creator, kind }))
  // The picker records the emoji after a delay, when the next test already has new stores.
  vi.spyOn(reactables, 'addRecentEmoji').mockResolvedValue()
  editor.chain().setContent('<pre>ab\ncd</pre>').focus().setTextSelection(2).run()
  editor.commands.requestEmojiSelection()
  await vi.waitFor(() => expect(find('.emoji-button')).not.toBeNull())
  await userEvent.click(find('.emoji-button')!)
  expect(outlineOf(editor)).toBe('codeBlock(a🙂b\ncd)')
})

test('wraps and unwraps a block in a toggle list with Mod-d, and opens the link dialog with Mod-l', async () => {
  const { handle, editor } = await openForTyping({ element })
  handle.focus('end')
  for (const key of ['{Control>}d{/Control}', '{Backspace}']) {
    await userEvent.keyboard('{Control>}d{/Control}')
    expect(editor.isActive('details')).toBe(true)
    await userEvent.keyboard(key)
    expect(outlineOf(editor)).toBe('paragraph(Hello)')
  }
  // Tiptap restores the focus in the next frame.
  await expect.poll(() => editor.view.hasFocus()).toBe(true)
  await userEvent.keyboard('{Control>}l{/Control}')
  expect(useAppLayoutStore().getOverlays()).toHaveLength(1)
})

test('removes its `selectionchange` listeners when it is unmounted with all text selected', async () => {
  const [add, remove] = [vi.spyOn(document, 'addEventListener'), vi.spyOn(document, 'removeEventListener')]
  const { editor, change } = await openForTyping({ element })
  editor.view.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  await expect.poll(() => editor.view.dom.className).toContain('hideselection')
  const listening = add.mock.calls.filter(([type]) => type === 'selectionchange')
  await change({ key: 'another' })
  for (const call of listening) expect(remove).toHaveBeenCalledWith(...call)
})
