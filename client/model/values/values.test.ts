import { expect, it } from 'vitest'
import * as P from '#protocol'
import { MessageEdits } from './edits.ts'
import { EntityReactions } from './reactions.ts'

const clock = (seconds: number) => new P.Torvel.SecondClock(BigInt(seconds))
const account = (id: number) => new P.Id.AccountId(id)

it.each<[string, [by?: number, at?: number][], order: (number | null)[], by: number | null, at: number | null]>([
  ['no edits', [], [], null, null],
  [
    'uses the newest edit',
    [
      [2, 20],
      [1, 10],
    ],
    [1, 2],
    2,
    20,
  ],
  ['sorts edits without a time last and ignores them', [[3], [2, 20], [1, 10]], [1, 2, 3], 2, 20],
  ['uses the first edit if none has a time', [[3], [1]], [3, 1], 3, null],
])('edits of a message: %s', (_, edits, order, editedBy, seconds) => {
  const record = edits.map(
    ([by, at]) => new P.Common.Edit({ accountId: by ? account(by) : undefined, created: at ? clock(at) : undefined }),
  )
  const held = new MessageEdits(new P.Common.Edits(record))
  expect(held.editInformation.map(({ accountId }) => accountId)).toEqual(order)
  expect(held).toMatchObject({ editedBy, editedAt: seconds && new Date(seconds * 1000) })
  expect(held.hasBeenEdited()).toBe(seconds !== null)
  held.update(new P.Common.Edit({ accountId: account(9), created: clock(30) }))
  expect(held).toMatchObject({ editedBy: 9, editedAt: new Date(30_000) })
})

it('stores one reaction per account and emoji, and removes emojis without reactions', () => {
  const { Reaction, Reactions, AccountReactionTimes, AccountReactionTime, ReactionChange } = P.Reaction
  const smile = Reaction.Emoji(new P.Id.EmojiId(5))
  const held = new EntityReactions(new Reactions([[smile, new AccountReactionTimes([[account(1), clock(10)]])]]))
  const insert = (id: number, at: number) =>
    held.applyReactionChange(smile, ReactionChange.Insert(new AccountReactionTime(account(id), clock(at))))
  const remove = (id: number) => held.applyReactionChange(smile, ReactionChange.Remove(account(id)))

  insert(2, 20)
  insert(1, 30)
  expect(held.emojiReactions.get(5)).toEqual([
    [1, new Date(30_000)],
    [2, new Date(20_000)],
  ])
  for (const id of [3, 1, 2]) remove(id)
  expect(held.emojiReactions.size).toBe(0)
})
