import { expect, test } from 'vitest'
import * as P from '#protocol'
import { Emoji } from '#client/model/creatables/emoji.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useReactablesStore } from '#client/stores/reactables.ts'
import { mount } from '#ui/testing.ts'
import CustomEmojiComponent from '../views/CustomEmojiComponent.vue'
import EmojiArt from './EmojiArt.vue'
import EmojiTooltip from './EmojiTooltip.vue'

const record = (fields: Partial<P.Emoji.Emoji>) => ({
  id: new P.Id.EmojiId(3),
  creator: P.Auth.Creator.AccountId(new P.Id.AccountId(1)),
  kind: P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('🎈')),
  ...fields,
})
const text = (el: HTMLElement) => el.textContent!.replace(/\s+/g, ' ').trim()

test('shows a question mark for a missing picture, until the emoji changes', async () => {
  const asset = (uuid: string) =>
    new Emoji(
      record({ kind: P.Emoji.EmojiKind.Asset(new P.Common.Uuid(uuid)) }) as ConstructorParameters<typeof Emoji>[0],
    )
  const { el, find, set } = await mount(EmojiArt, { emoji: asset('a'), size: 'small' })
  find('img')!.dispatchEvent(new Event('error'))
  await set({})
  expect(text(el)).toBe('❓')
  await set({ emoji: asset('b') })
  expect(find<HTMLImageElement>('img')?.src).toContain('/b_')
})

test.each([
  [[], '❓Unknown Emoji'],
  [[9], '❓Unknown Emoji'],
  [[1, 9, 2], '❓Unknown Emoji by Ada, Ben reacted'],
  [[1, 2, 3, 4, 5], '❓Unknown Emoji by Ada, Ben, Cora and 2 more reacted'],
])('names who reacted, with the account IDs %o', async (accountIds, expected) => {
  const { el, set } = await mount(EmojiTooltip, { emoji: null, accountsPrefix: 'by', accountsSuffix: 'reacted' })
  for (const [at, name] of ['Ada', 'Ben', 'Cora', 'Dan', 'Eva'].entries())
    useAccountStore().setProfile(at + 1, new P.Account.Profile({ name: new P.Common.Name(name) }))
  await set({ accountIds })
  expect(text(el)).toBe(expected)
})

test('shows an emoji in a text once it has loaded', async () => {
  const { el, set } = await mount(CustomEmojiComponent, { node: { attrs: { emojiId: '3' } } })
  expect([text(el), el.getAttribute('aria-label')]).toEqual(['❓', 'Unknown Emoji'])
  useReactablesStore().setEmoji(new P.Emoji.Emoji(record({ name: new P.Common.Name('Balloon') })))
  await set({})
  expect([text(el), el.getAttribute('aria-label')]).toEqual(['🎈', 'Balloon'])
})
