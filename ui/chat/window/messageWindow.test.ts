import { describe, expect, it } from 'vitest'
import { canLoadMore, messageWindow, nextMissing, type WindowInput, withinWindow } from './messageWindow.ts'

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at)
function input(loadedIds: number[], more: Partial<WindowInput> = {}): WindowInput {
  return { loadedIds, assembledCount: loadedIds.length, windowSize: 50, target: null, ...more }
}

describe('the window', () => {
  it.each<[string, WindowInput, from: number, to: number]>([
    ['of an empty chat', input([]), 0, 0],
    ['of an empty chat with a message on its way', input([], { assembledCount: 1 }), 0, 0],
    ['of a short chat', input(range(0, 48), { assembledCount: 60 }), 0, 48],
    ['of what was loaded first', input(range(151, 200)), 151, 200],
    ['when more is in memory', input(range(101, 200)), 152, 200],
    ['after paging', input(range(51, 200), { windowSize: 100 }), 102, 200],
    ['around an early message', input(range(0, 200), { target: 10 }), 0, 200],
    ['around a later one', input(range(0, 200), { target: 120 }), 95, 200],
    ['around one of the newest', input(range(151, 200), { target: 190 }), 151, 200],
    ['around one beside the oldest that is loaded', input(range(151, 200), { target: 160 }), 151, 200],
    [
      'around such a one while a page is on its way',
      input(range(151, 200), { target: 160, windowSize: 150 }),
      151,
      200,
    ],
    ['around one that is not loaded', input(range(151, 200), { target: 100 }), 75, 200],
    ['around one, with all that is above it', input(range(20, 200), { target: 120, windowSize: 150 }), 20, 200],
  ])('%s', (_, given, from, to) => expect(messageWindow(given)).toEqual({ from, to }))
})

it('shows nothing of a window whose end is not loaded', () => {
  const messages = [2, 5, 9].map(id => ({ id }))
  expect(withinWindow(messages, { from: 2, to: 5 })).toEqual([{ id: 2 }, { id: 5 }])
  expect(withinWindow(messages, { from: 3, to: 9 })).toEqual([])
})

it.each<[string, WindowInput, boolean]>([
  ['an empty chat', input([]), false],
  ['the beginning is shown', input(range(0, 20)), false],
  ['the beginning is in memory', input(range(0, 80)), true],
  ['the server has more', input(range(7, 20)), true],
])('whether there is more: %s', (_, given, more) => expect(canLoadMore(given)).toBe(more))

it('closes a wide gap from the target on', () => {
  const missing = range(100, 9000)
  expect(nextMissing(range(1, 500), 20)).toHaveLength(500)
  expect(nextMissing(missing, 40)).toEqual(range(100, 599))
  expect(nextMissing(missing, 4000)).toEqual(range(4001, 4500))
  expect(nextMissing(missing, null)).toEqual(range(8501, 9000))
})
