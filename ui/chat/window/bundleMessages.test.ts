import { describe, expect, it } from 'vitest'
import * as P from '#protocol'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { PendingMessage } from '#client/model/chat/pending.ts'
import { type BundleInput, bundleMessages, keepRuns, slicesOf } from './bundleMessages.ts'

const [ME, ADA, BEN] = [1, 2, 3]
const NOW = new Date(2026, 4, 20, 12)
const at = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute)
let written = 0
const by = (author: number, created: Date) =>
  new PendingMessage(written++, {
    accountId: new P.Id.AccountId(author),
    created,
    element: new P.Display.Element({}),
  })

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
    ['the user as the last', days([...today, by(ME, at(20, 12))]), ['20: 2×2, 3×1, 1×1, 1×0 composer']],
    ['the user as the last, the day before', days([by(ME, at(19, 12))]), ['19: 1×1, 1×0 composer']],
    [
      'while a message is edited',
      days([...today, by(ME, at(20, 12))], { composing: false }),
      ['20: 2×2, 3×1, 1×1, 1×0 hidden'],
    ],
    [
      'a clock that is days behind',
      days([by(ADA, at(18, 9)), by(BEN, at(22, 9))]),
      ['22: 3×1, 1×0 composer', '18: 2×1'],
    ],
    ['a narrow window', days(today, { isMobile: true, composing: false }), ['20: 2×2, 3×1']],
  ])('%s', (_, bundled, expected) => expect(bundled).toEqual(expected))
})

it('only what changed is drawn anew, and what was there keeps its key', () => {
  const [early, late] = [by(ADA, at(20, 9)), by(ADA, at(20, 11))]
  const mine = by(ME, at(20, 12))
  let shown = keepRuns([])
  /** Each run as its key, and "=" when it is the very same as before. */
  function show(...messages: ChatMessageBase[]) {
    const before = shown.flatMap(day => day.messagesByAuthor)
    const input = { messages, activeProfileId: ME, composing: true, isMobile: false, now: NOW }
    shown = keepRuns(bundleMessages(input), shown)
    return shown[0]!.messagesByAuthor.map(run => `${run.key}${before.includes(run) ? '=' : ''}`).join(' ')
  }
  expect(show(early, mine)).toBe('1 2 3')
  // Ada's own earlier ones load, and she writes on.
  expect(show(by(ADA, at(20, 8)), early, late, mine)).toBe('1 2= 3=')
  expect(show(early, late, mine, by(BEN, at(20, 13)))).toBe('1 2= 4 3')
  // What was missing comes in between.
  expect(show(early, by(BEN, at(20, 10)), late, mine)).toBe('1 5 6 2= 3')
})

it('slices of a long run stay as they are while others come', () => {
  /** As "key: from-to". */
  const slices = (...ids: number[]) =>
    slicesOf(ids.map(id => Object.assign(Object.create(Message.prototype), { torvelId: new P.Id.MessageId(id) }))).map(
      ({ key, messages }) => `${key}: ${messages.map(message => (message as Message).id).join('-')}`,
    )
  expect(slices(8, 9, 10)).toEqual(['0: 8-9', '1: 10'])
  expect(slices(7, 8, 9, 10, 11, 20)).toEqual(['0: 7-8-9', '1: 10-11', '2: 20'])
  // The clock of the server went back.
  expect(slices(9, 10, 8, 11)).toEqual(['0: 9', '1: 10-8-11'])
})
