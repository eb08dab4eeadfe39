import { describe, expect, it, vi } from 'vitest'
import * as P from '#protocol'
import { isInstanceOf } from './classes.ts'
import { formatLongDate, fromSecondClock, isSameDay, toSecondClock } from './dates.ts'
import { withDeadline } from './deadline.ts'
import { describeError } from './describeError.ts'
import { LocatedError, UserFacingError } from './errors.ts'
import { idValues } from './ids.ts'
import { filterBySearch, filterMap, pick } from './lists.ts'
import { useStoredValue } from './stored.ts'
import { capitalize, indefiniteArticle, isBlank, isEmoji, orDefault, withIndefiniteArticle } from './text.ts'

describe('texts', () => {
  it.each([
    ['😀', true],
    ['7', true],
    ['🇫🇷', false],
    ['😀😀', false],
    ['a', false],
    ['', false],
  ])('%s is one emoji: %s', (text, expected) => expect(isEmoji(text)).toBe(expected))

  it('recognizes blank texts', () => {
    expect([null, undefined, '', '   ', ' a '].map(isBlank)).toEqual([true, true, true, true, false])
    expect(orDefault('  ', 'x')).toBe('x')
  })

  it('chooses articles by the first letter', () => {
    expect(['Umbrella', 'hour', ''].map(indefiniteArticle)).toEqual(['an', 'a', 'a'])
    expect(withIndefiniteArticle('Asset', { uppercase: true })).toBe('An Asset')
    expect(['', 'a', 'abc'].map(capitalize)).toEqual(['', 'A', 'Abc'])
  })
})

describe('lists', () => {
  it('searches one or several texts of each item, ignoring case', () => {
    const items = [{ names: ['Ada', 'Lovelace'] }, { names: ['Grace'] }]
    const search = (query: string) => filterBySearch(items, query, item => item.names)
    expect(search('LOVE ')).toEqual([items[0]])
    expect(search('')).toBe(items)
    expect(filterBySearch(new Set(['Ab', 'cd']), 'B', text => text)).toEqual(['Ab'])
  })

  it('removes missing values and keeps the order', () => {
    expect(filterMap([0, 1, 2], n => [null, undefined, 0][n])).toEqual([0])
    const found = pick(
      new Map([
        [1, 'a'],
        [2, 'b'],
      ]),
      [2, 3, 1],
    )
    expect([...found]).toEqual([
      [2, 'b'],
      [1, 'a'],
    ])
    expect(idValues(new P.Id.AccountIds([3, 1].map(id => new P.Id.AccountId(id))))).toEqual([3, 1])
    expect(idValues(undefined)).toEqual([])
  })
})

describe('times', () => {
  it('converts dates to whole seconds', () => {
    expect(toSecondClock(new Date(1999)).value).toBe(1n)
    expect(fromSecondClock(new P.Torvel.SecondClock(1n))).toEqual(new Date(1000))
  })
  it('compares days in local time', () => {
    const late = new Date(2027, 0, 1, 23, 59)
    expect(isSameDay(late, new Date(2027, 0, 1))).toBe(true)
    expect(isSameDay(late, new Date(2027, 0, 2, 0, 0))).toBe(false)
  })
  it('formats dates in the current time zone after it has changed', () => {
    const days = ['America/Los_Angeles', 'Pacific/Auckland'].map(zone => {
      vi.stubEnv('TZ', zone)
      return formatLongDate(new Date('2027-01-01T18:00Z'))
    })
    vi.unstubAllEnvs()
    expect(days).toEqual([expect.stringMatching(/\b1\b/), expect.stringMatching(/\b2\b/)])
  })
})

describe('failures', () => {
  it('contain their location for the log and a readable message for the user', () => {
    expect(new LocatedError('Chat/send', 'No.', 1)).toMatchObject({
      message: expect.stringMatching(/ \| \[Chat\/send]: No\.$/),
      cause: 1,
    })
    const error = UserFacingError.fromLocation('A/b', 'Try again.')
    expect(error.message).toBe('Try again.')
    expect((error.cause as Error).message).toMatch(/\[A\/b]: Try again\.$/)
  })

  it.each([
    [new UserFacingError('Read me.'), 'Read me.'],
    [new LocatedError('a', 'secret'), 'An unexpected error has occurred.'],
    [P.Error.Error.Message(new P.Error.Message('Full.')), 'Full.'],
    [P.Error.Error.Call(new P.Error.Call({ status: P.Error.Status.NotFound() })), 'Not Found'],
    [
      P.Error.Error.Call(new P.Error.Call({ message: new P.Error.Message('Why'), site: new P.Error.SiteId(7) })),
      '[Error Code 7]: Why',
    ],
  ])('are described for the user', (error, text) => expect(describeError(error)).toBe(text))

  it('come from the work if it fails before its deadline, otherwise from the deadline', async () => {
    vi.useFakeTimers()
    const own = new Error('own')
    await expect(withDeadline(() => Promise.reject(own))).rejects.toBe(own)
    expect(vi.getTimerCount()).toBe(0)
    const late = withDeadline(() => new Promise(() => {}), 50, { errorLocation: 'Here' })
    const check = expect(late).rejects.toThrow(/\[Here]: Deadline has elapsed\.$/)
    await vi.advanceTimersByTimeAsync(50)
    await check
    vi.useRealTimers()
  })
})

it('isInstanceOf accepts a class of the same name and rejects null', () => {
  const twin = { Twin: class Twin {} }.Twin
  class Twin {}
  expect([new Twin(), new twin(), {}, null].map(value => isInstanceOf(value, Twin))).toEqual([true, true, false, false])
})

it('stores values across page loads', () => {
  useStoredValue('a', false).value = true
  expect(useStoredValue('a', false).value).toBe(true)
  useStoredValue('b', '50%').value = '30%'
  expect(useStoredValue('b', '50%').value).toBe('30%')
})
