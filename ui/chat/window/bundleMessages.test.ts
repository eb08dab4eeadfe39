import { describe, expect, it } from 'vitest'
import * as P from '#protocol'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { PendingMessage } from '#client/model/chat/pending.ts'
import {
  bundleMessages,
  composerRun,
  type MessagesByDate,
  reuseRuns,
  slicesOf,
  withComposer,
} from './bundleMessages.ts'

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
/** Returns a stored message that was created at the hour given by its ID. */
const stored = (id: number, author: number): Message =>
  Object.assign(Object.create(Message.prototype), {
    torvelId: new P.Id.MessageId(id),
    torvelAccountId: new P.Id.AccountId(author),
    created: at(20, id),
  })

/**
 * Formats each day like "20: 2×1 1×1+": the day of the month, then author × message count for each run, with "+" for
 * the composer's run.
 */
function days(messages: ChatMessageBase[], writer: number | null = ME, composing = true) {
  const bundled = bundleMessages({ messages, writer, now: NOW })
  const composer = writer === null ? null : composerRun(bundled, writer, composing)
  return withComposer(bundled, composer, NOW).map(({ date, messagesByAuthor }) => {
    const runs = messagesByAuthor.map(run => `${run.author}×${run.messages.length}${run.isLast ? '+' : ''}`)
    return [`${date.getDate()}:`, ...runs].join(' ')
  })
}

describe('bundleMessages and withComposer', () => {
  const today = [by(ADA, at(20, 9)), by(ADA, at(20, 10)), by(BEN, at(20, 11))]
  it.each<[string, string[], string[]]>([
    ['an empty chat', days([]), ['20: 1×0+']],
    ['an empty chat without a composer', days([], null), []],
    ['runs by several authors', days([...today, by(ADA, at(20, 11, 5))]), ['20: 2×2 3×1 2×1 1×0+']],
    ['messages in the wrong order', days(today.toReversed()), ['20: 2×2 3×1 1×0+']],
    [
      'messages by one author before and after midnight',
      days([by(ADA, at(18, 23, 59)), by(ADA, at(19, 0, 1))]),
      ['18: 2×1', '19: 2×1', '20: 1×0+'],
    ],
    ['a last message by the user', days([...today, by(ME, at(20, 12))]), ['20: 2×2 3×1 1×1+']],
    ['a last message by the user, who is editing', days([by(ME, at(20, 12))], ME, false), ['20: 1×1 1×0+']],
    ['a last message by the user on the day before', days([by(ME, at(19, 12))]), ['19: 1×1+']],
    ['a message from the day before is being edited', days([by(ME, at(19, 12))], ME, false), ['19: 1×1', '20: 1×0+']],
    ['a local clock that is days behind', days([by(ADA, at(18, 9)), by(BEN, at(22, 9))]), ['18: 2×1', '22: 3×1 1×0+']],
    ['a narrow window', days([by(ADA, at(19, 9))], null), ['19: 2×1']],
  ])('%s', (_, bundled, expected) => expect(bundled).toEqual(expected))
})

it('keeps unchanged runs, and the keys of changed ones', () => {
  const [early, late] = [by(ADA, at(20, 9)), by(ADA, at(20, 11))]
  const mine = by(ME, at(20, 12))
  let shown = reuseRuns([])
  /** Returns the key of each run, with "=" if the run is the same object as before. */
  function show(...messages: ChatMessageBase[]) {
    const before = shown.flatMap(day => day.messagesByAuthor)
    shown = reuseRuns(bundleMessages({ messages, writer: ME, now: NOW }), shown)
    return shown[0]!.messagesByAuthor.map(run => `${run.key}${before.includes(run) ? '=' : ''}`).join(' ')
  }
  expect(show(early, mine)).toBe('1 2')
  // An earlier message by Ada loads, and she writes another one.
  expect(show(by(ADA, at(20, 8)), early, late, mine)).toBe('1 2=')
  expect(show(early, late, mine, by(BEN, at(20, 13)))).toBe('1 2= 3')
  // A missing message loads in between.
  expect(show(early, by(BEN, at(20, 10)), late, mine)).toBe('1 4 5 2=')
})

it.each([
  ['first', 1],
  ['last', 3],
])('keeps the key of the run with the edited message when runs merge and split: %s message', (_, edited) => {
  const [first, between, last] = [stored(1, ME), stored(2, ADA), stored(3, ME)]
  const bundle = (...messages: Message[]) => bundleMessages({ messages, writer: ME, now: NOW })
  const keyIn = (shown: MessagesByDate[]) =>
    shown[0]!.messagesByAuthor.find(({ messages }) => messages.some(message => (message as Message).id === edited))!.key
  const before = reuseRuns(bundle(first, between, last))
  const joined = reuseRuns(bundle(first, last), before, edited)
  const parted = reuseRuns(bundle(first, between, last), joined, edited)
  expect([joined, parted].map(keyIn)).toEqual([keyIn(before), keyIn(before)])
})

it('keeps the other slices of a long run when messages are added', () => {
  /** Formats each slice as "key: id-id". */
  const slices = (...ids: number[]) =>
    slicesOf(ids.map(id => stored(id, ME))).map(
      ({ key, messages }) => `${key}: ${messages.map(message => (message as Message).id).join('-')}`,
    )
  expect(slices(8, 9, 10)).toEqual(['0: 8-9', '1: 10'])
  expect(slices(7, 8, 9, 10, 11, 20)).toEqual(['0: 7-8-9', '1: 10-11', '2: 20'])
  // After the server's clock was set back, the IDs aren't in order.
  expect(slices(9, 10, 8, 11)).toEqual(['0: 9', '1: 10-8-11'])

  const messages = [9, 10, 11].map(id => stored(id, ME))
  const before = slicesOf(messages.slice(0, -1))
  expect(slicesOf(messages, before).map(slice => before.includes(slice))).toEqual([true, false])
})
