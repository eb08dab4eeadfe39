import { describe, expect, it } from 'vitest'
import * as P from '#protocol'
import { ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { type BundleInput, bundleMessages, keepUnchanged, runKey, slicesOf } from './bundleMessages.ts'

const [ME, ADA, BEN] = [1, 2, 3]
const NOW = new Date(2026, 4, 20, 12)
const at = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute)
const by = (author: number, created: Date) =>
  new ChatMessageBase({ accountId: new P.Id.AccountId(author), created, element: new P.Display.Element({}) })

/** Each day as "20: 2×1 1×0 composer": its runs, each with the author and the number of messages. */
function days(messages: ChatMessageBase[], more: Partial<BundleInput> = {}) {
  const bundled = bundleMessages({ messages, activeProfileId: ME, composing: true, isMobile: false, now: NOW, ...more })
  return bundled.map(({ date, messagesByAuthor }) => {
    const runs = messagesByAuthor.map(({ author, messages: { length }, isLast, composing }) =>
      [`${author}×${length}`, ...(isLast ? [composing ? 'composer' : 'hidden'] : [])].join(' '),
    )
    return `${date.getDate()}: ${runs.join(', ')}`
  })
}

describe('bundles', () => {
  const today = [by(ADA, at(20, 9)), by(ADA, at(20, 10)), by(BEN, at(20, 11))]
  it.each<[string, string[], string[]]>([
    ['an empty chat', days([]), ['20: 1×0 composer']],
    ['an empty chat without a profile', days([], { activeProfileId: null }), []],
    ['an empty chat in a narrow window', days([], { isMobile: true }), []],
    ['runs of authors', days([...today, by(ADA, at(20, 11, 5))]), ['20: 2×2, 3×1, 2×1, 1×0 composer']],
    ['what came in another order', days(today.toReversed()), ['20: 2×2, 3×1, 1×0 composer']],
    [
      'an author around midnight',
      days([by(ADA, at(18, 23, 59)), by(ADA, at(19, 0, 1))]),
      ['20: 1×0 composer', '19: 2×1', '18: 2×1'],
    ],
    ['the user as the last', days([...today, by(ME, at(20, 12))]), ['20: 2×2, 3×1, 1×1 composer']],
    ['the user as the last, the day before', days([by(ME, at(19, 12))]), ['19: 1×1 composer']],
    [
      'while a message is edited',
      days([...today, by(ME, at(20, 12))], { composing: false }),
      ['20: 2×2, 3×1, 1×1, 1×0 hidden'],
    ],
    ['a narrow window', days(today, { isMobile: true, composing: false }), ['20: 2×2, 3×1']],
  ])('%s', (_, bundled, expected) => expect(bundled).toEqual(expected))
})

it("the composer's run keeps its key while others write", () => {
  const keyOfLast = (messages: ChatMessageBase[]) => {
    const [day] = bundleMessages({ messages, activeProfileId: ME, composing: true, isMobile: false, now: NOW })
    return runKey(day!, day!.messagesByAuthor.length - 1)
  }
  const mine = by(ME, at(20, 9))
  expect([[], [mine], [mine, by(ADA, at(20, 10))]].map(keyOfLast)).toEqual(['1_0', '1_0', '1_0'])
})

it('only what changed is drawn anew', () => {
  const messages = [by(ADA, at(20, 9)), by(BEN, at(20, 10)), by(ADA, at(20, 11))]
  const bundle = (written: ChatMessageBase[]) =>
    bundleMessages({ messages: written, activeProfileId: null, composing: true, isMobile: false, now: NOW })
  const before = bundle(messages)
  const [day] = keepUnchanged(bundle([by(BEN, at(20, 8)), ...messages, by(ADA, at(20, 12))]), before)
  const known = before[0]!.messagesByAuthor
  expect(day!.messagesByAuthor.map(run => known.indexOf(run))).toEqual([-1, 0, 1, -1])
})

it('slices of a long run stay as they are while others come', () => {
  /** As "key: from-to". */
  const slices = (...ids: number[]) =>
    slicesOf(ids.map(id => Object.assign(Object.create(Message.prototype), { torvelId: new P.Id.MessageId(id) }))).map(
      ({ key, messages }) => `${key}: ${messages.map(message => (message as Message).id).join('-')}`,
    )
  expect(slices(48, 49, 50)).toEqual(['0: 48-49', '1: 50'])
  expect(slices(47, 48, 49, 50, 51, 100)).toEqual(['0: 47-48-49', '1: 50-51', '2: 100'])
  // The clock of the server went back.
  expect(slices(49, 50, 48, 51)).toEqual(['0: 49', '1: 50-48-51'])
})
