import '#ui/styles/index.css'
import { getActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { fillTestStores, name } from '#client/describe/testing.ts'
import type { Emoji } from '#client/model/creatables/emoji.ts'
import { STANDARD_REACTABLES_IDS } from '#client/stores/reactables/standard.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { mount } from '#ui/testing.ts'
import ReactablesSelector from './ReactablesSelector.vue'

const creator = P.Auth.Creator.AccountId(new P.Id.AccountId(1))
const PER_PACK = 200

/** Opens the picker with nine packs, whose emojis are named "N of PACK". */
async function open(recent: number[] = []) {
  const { account } = fillTestStores()
  account.recentEmojiIds = recent
  const store = useReactablesStore()
  const kind = P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('🙂'))
  for (const [pack, id] of STANDARD_REACTABLES_IDS.entries()) {
    const ids = Array.from({ length: PER_PACK }, (_, at) => new P.Id.EmojiId(pack * PER_PACK + at + 1))
    for (const [at, emojiId] of ids.entries())
      store.setEmoji(new P.Emoji.Emoji({ id: emojiId, creator, kind, name: name(`${at + 1} of ${pack + 1}`) }))
    const emojiIds = new P.Id.EmojiIds(ids)
    store.setReactables(new P.Reaction.Reactables({ id, creator, name: name(`Pack ${pack + 1}`), emojiIds }))
  }
  const addRecentEmoji = vi.spyOn(store, 'addRecentEmoji').mockResolvedValue()
  const picked = vi.fn<(emoji: Emoji) => void>()
  const shown = await mount(ReactablesSelector, { onSelect: picked }, { pinia: getActivePinia()! })
  const labels = () => Array.from(shown.root.querySelectorAll('h3'), ({ textContent }) => textContent?.trim())
  return { ...shown, addRecentEmoji, labels, picked }
}
const active = (root: HTMLElement) => root.querySelector('[aria-current]')?.getAttribute('aria-label')

test('scrolls to a chosen category, and highlights the visible one while scrolling', async () => {
  const { find, root } = await open()
  await vi.waitFor(() => expect(active(root)).toBe('Pack 1'))
  await userEvent.click(find('[aria-label="Pack 4"]')!)
  const area = find('.reactables-selector__sections')!
  const first = await vi.waitFor(() => find('[aria-label="1 of 4"]') ?? Promise.reject(new Error('not drawn')))
  expect(first.getBoundingClientRect().top - area.getBoundingClientRect().top).toBeLessThan(60)
  area.scrollTop = 0
  await vi.waitFor(() => expect(active(root)).toBe('Pack 1'))
})

test('selects an emoji with the keyboard, and hides the key events from the page behind the picker', async () => {
  const { addRecentEmoji, find, labels, picked } = await open([3])
  const heard = vi.fn()
  window.addEventListener('keydown', heard)
  await userEvent.fill(find('input')!, '7 OF 2')
  expect(labels()).toEqual(['Recently Used', 'Pack 2'])
  await vi.waitFor(() => expect(find('[aria-label="17 of 2"]')).not.toBeNull())
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowRight}{Enter}')
  expect(picked.mock.lastCall?.[0].name).toBe('17 of 2')
  await vi.waitFor(() => expect(addRecentEmoji).toHaveBeenCalledWith(217))
  expect(heard).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect(heard).toHaveBeenCalledOnce()
  window.removeEventListener('keydown', heard)
})

test('shows a message when a search has no results', async () => {
  const { find, labels, root } = await open()
  await userEvent.fill(find('input')!, 'nothing')
  expect([labels(), root.textContent]).toEqual([[], expect.stringContaining('No results were found for "nothing".')])
})

test('renders a section when a busy page reports in a single call that it was far and is near', async () => {
  const Observer = window.IntersectionObserver
  class LateObserver extends Observer {
    constructor(hear: IntersectionObserverCallback, options?: IntersectionObserverInit) {
      super((entries, self) => {
        const before = entries.map(({ target }) => ({ target, isIntersecting: false }) as IntersectionObserverEntry)
        hear([...before, ...entries], self)
      }, options)
    }
  }
  vi.stubGlobal('IntersectionObserver', LateObserver)
  const { find } = await open()
  await vi.waitFor(() => expect(find('.emoji-button')).not.toBeNull())
  vi.unstubAllGlobals()
})
