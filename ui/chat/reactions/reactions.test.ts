import { getActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import * as P from '#protocol'
import { fillTestStores, name } from '#client/describe/testing.ts'
import { MessageEdits } from '#client/model/values/edits.ts'
import { EntityReactions } from '#client/model/values/reactions.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { mount } from '#ui/testing.ts'
import MessageActions from '../messages/MessageActions.vue'
import ReactionsBar from './ReactionsBar.vue'

const [ADA, BEN] = [1, 2]
const [THUMB, UNKNOWN] = [10, 11]

/** Mounts the reactions bar of a message. Ada is signed in, and only the thumb emoji is loaded. */
async function openBar({ canSendMessages = true, reactors = [] as number[], editedBy = null as number | null }) {
  fillTestStores()
  const reactables = useReactablesStore()
  reactables.requestEmoji = async () => null
  reactables.setEmoji(
    new P.Emoji.Emoji({
      id: new P.Id.EmojiId(THUMB),
      creator: P.Auth.Creator.AccountId(new P.Id.AccountId(ADA)),
      kind: P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('👍')),
      name: name('Thumb'),
    }),
  )
  const reactions = reactive(new EntityReactions())
  for (const id of reactors) {
    reactions.addEmojiReaction(THUMB, id, new Date())
    reactions.addEmojiReaction(UNKNOWN, id, new Date())
  }
  const edits = Object.assign(new MessageEdits(), { editedBy, editedAt: editedBy && new Date() })
  const torvelId = new P.Id.MessageId(5)
  const handler = { canSendMessages, addReaction: vi.fn(), removeReaction: vi.fn() }
  const page = await mount(
    ReactionsBar,
    {
      alignment: 'left',
      handler,
      presentation: 'chat',
      reactedToEntity: { edits, reactions, torvelId },
      reactionVariant: 'base',
    },
    { pinia: getActivePinia()! },
  )
  return {
    ...page,
    handler,
    reactions,
    torvelId,
    chips: () => page.root.querySelectorAll<HTMLElement>('.emoji-reaction'),
  }
}

test('shows no bar for a message without edits or reactions', async () => {
  const { find, reactions } = await openBar({})
  expect(find('.reactions-bar')).toBeNull()
  reactions.addEmojiReaction(THUMB, BEN, new Date())
  await nextTick()
  expect(find('.reactions-bar')?.textContent).toContain('1')
})

test('shows that a message was edited', async () => {
  const { find } = await openBar({ editedBy: BEN })
  expect(find('.edit-bar')?.textContent).toContain('Edited')
  expect(find('.section-divider')).not.toBeNull()
})

test("shows one chip for a loaded emoji, and toggles only the user's own reaction on click", async () => {
  const { chips, handler, reactions, torvelId } = await openBar({ reactors: [BEN, ADA] })
  expect([...chips()].map(({ textContent }) => textContent)).toEqual([expect.stringContaining('2')])
  expect(chips()[0]!.getAttribute('aria-description')).toBe('Ben, Ada reacted')
  const reaction = P.Reaction.Reaction.Emoji(new P.Id.EmojiId(THUMB))

  chips()[0]!.click()
  expect(handler.removeReaction).toHaveBeenCalledWith(torvelId, reaction)
  reactions.removeEmojiReaction(THUMB, ADA)
  await nextTick()
  chips()[0]!.click()
  expect(handler.addReaction).toHaveBeenCalledWith(torvelId, reaction)
})

test("shows read-only reactions to users who can't send messages", async () => {
  const { chips, handler } = await openBar({ reactors: [BEN], canSendMessages: false })
  expect(chips()[0]!.tagName).toBe('SPAN')
  chips()[0]!.click()
  expect(handler.addReaction).not.toHaveBeenCalled()
})

test('shows who has reacted on keyboard focus', async () => {
  const { chips, find } = await openBar({ reactors: [BEN] })
  vi.spyOn(chips()[0]!, 'matches').mockReturnValue(true)
  chips()[0]!.focus()
  await expect.poll(() => find('[role=tooltip]')?.textContent).toContain('reacted')
})

test('toggles the reaction picker with its button, and counts a double click once', async () => {
  const { el, find } = await mount(MessageActions, { handler: {}, message: {} })
  for (const isOpen of [true, false])
    for (const detail of [1, 2]) {
      find('button')!.dispatchEvent(new MouseEvent('click', { detail }))
      await nextTick()
      expect(el.matches('.message-timestamp__actions--open')).toBe(isOpen)
    }
})
