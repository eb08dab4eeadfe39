import '#ui/styles/index.css'
import type { Editor } from '@tiptap/core'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { Group } from '#client/model/group/group.ts'
import { requesterOf } from '#client/testing.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { openForTyping } from '../testing.ts'

const NAMES = ['Ada', 'Ben', 'Cora', 'Dan', 'Eva', 'Finn', 'Grace']
const meet = (id: number) =>
  useAccountStore().setProfile(id, new P.Account.Profile({ name: new P.Common.Name(NAMES[id - 1]!) }))

/** Opens an editor for a group of seven members. The profile of the last one isn't loaded yet. */
async function open() {
  const members = NAMES.map((_, at): [P.Id.AccountId, P.Group.Member] => [
    new P.Id.AccountId(at + 1),
    new P.Group.Member(),
  ])
  const record = { id: new P.Id.GroupId(5), profile: new P.Group.Profile(), members: new P.Group.Members(members) }
  const send = vi.fn()
  const mentionContext = new Group(record as ConstructorParameters<typeof Group>[0])
  const shown = await openForTyping({ mentionContext, enterToSend: true, onSend: send })
  useAuthStore().requester = requesterOf()
  for (let id = 1; id < NAMES.length; id++) meet(id)
  const offered = () =>
    Array.from(shown.root.querySelectorAll('.mention-list__option'), ({ textContent }) => textContent!.trim())
  shown.handle.focus('end')
  return { ...shown, offered, send }
}

const mentionsIn = (editor: Editor) => {
  const ids: unknown[] = []
  editor.state.doc.descendants(({ type, attrs }) => void (type.name === 'mention' && ids.push(attrs.id)))
  return ids
}

test('offers the first five matching members, and selects one with Enter instead of sending', async () => {
  const { editor, find, offered, send } = await open()
  await userEvent.keyboard('Hello @')
  await vi.waitFor(() => expect(offered()).toEqual(['Ada', 'Ben', 'Cora', 'Dan', 'Eva']))
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  const read = () => document.getElementById(editor.view.dom.getAttribute('aria-activedescendant') ?? '')
  await vi.waitFor(() => expect(read()?.textContent?.trim()).toBe('Dan'))
  // Holding the key must not send the text either.
  await userEvent.keyboard('{Enter>3/} and @AD')
  await vi.waitFor(() => expect(offered()).toEqual(['Ada']))
  await userEvent.click(find('.mention-list__option')!)
  await vi.waitFor(() => expect(offered()).toEqual([]))
  expect(read()).toBeNull()
  expect(mentionsIn(editor)).toEqual([4, 1])
  expect(editor.getText()).toBe('Hello @Dan and @Ada')
  expect(find('.mention-component--me')?.textContent?.trim()).toBe('@Ada')
  expect(send).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  expect(send).toHaveBeenCalledOnce()
})

test('adds a member to the list when the profile loads, and sends with Enter when nobody matches', async () => {
  const { editor, find, offered, send } = await open()
  await userEvent.keyboard('@gra')
  await vi.waitFor(() => expect(find('.mention-list__no-result')).not.toBeNull())
  meet(7)
  await vi.waitFor(() => expect(offered()).toEqual(['Grace']))
  await userEvent.keyboard('ph')
  await vi.waitFor(() => expect(offered()).toEqual([]))
  await userEvent.keyboard('{Enter}')
  expect(send).toHaveBeenCalledOnce()
  expect(editor.getText()).toBe('@graph')
})

test('offers members right after a word in a script without spaces, and after a full-width at sign', async () => {
  const { editor, offered } = await open()
  for (const [text, name] of [
    ['見て、@b', 'Ben'],
    ['と＠dan', 'Dan'],
  ] as const) {
    await userEvent.keyboard(text)
    await vi.waitFor(() => expect(offered()).toEqual([name]))
    await userEvent.keyboard('{Enter}')
  }
  await userEvent.keyboard('へ。me@a')
  expect(editor.getText()).toBe('見て、@Benと@Danへ。me@a')
  await vi.waitFor(() => expect(offered()).toEqual([]))
})

test('starts no line with the space after a mention', async () => {
  const { editor, root } = await open()
  const text = { type: 'text', text: ' and many more' }
  editor.commands.setContent({ type: 'paragraph', content: [{ type: 'mention', attrs: { id: 1 } }, text] })
  const paragraph = await vi.waitFor(() => root.querySelector('.mention-component')!.closest('p')!)
  const after = document.createRange()
  after.setStart(paragraph.lastChild!, 1)
  after.setEnd(paragraph.lastChild!, 4)
  const left = paragraph.getBoundingClientRect().left
  paragraph.style.width = `${root.querySelector('.mention-component')!.getBoundingClientRect().width + 4}px`
  expect(after.getBoundingClientRect().left).toBe(left)
})
