import { describe, expect, it } from 'vitest'
import { canLoadMore, messageWindow, nextMissingIds, type WindowInput, withinWindow } from './messageWindow.ts'

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at)
function input(loadedIds: number[], more: Partial<WindowInput> = {}): WindowInput {
  return { loadedIds, displayableCount: loadedIds.length, windowSize: 50, target: null, ...more }
}

describe('messageWindow', () => {
  it.each<[string, WindowInput, from: number, to: number]>([
    ['an empty chat', input([]), 0, 0],
    ['an empty chat with a pending message', input([], { displayableCount: 1 }), 0, 0],
    ['a short chat', input(range(0, 48), { displayableCount: 60 }), 0, 48],
    ['the first loaded messages', input(range(151, 200)), 151, 200],
    ['more loaded messages than the window shows', input(range(101, 200)), 152, 200],
    ['after older messages were loaded', input(range(51, 200), { windowSize: 100 }), 102, 200],
    ['a target near the beginning', input(range(0, 200), { target: 10 }), 0, 200],
    ['a later target', input(range(0, 200), { target: 120 }), 95, 200],
    ['a target among the newest messages', input(range(151, 200), { target: 190 }), 151, 200],
    ['a target near the oldest loaded message', input(range(151, 200), { target: 160 }), 151, 200],
    [
      'a target near the oldest loaded message, while older ones load',
      input(range(151, 200), { target: 160, windowSize: 150 }),
      151,
      200,
    ],
    ['a target that is not loaded', input(range(151, 200), { target: 100 }), 75, 200],
    ['a target with all loaded messages above it', input(range(20, 200), { target: 120, windowSize: 150 }), 20, 200],
  ])('%s', (_, given, from, to) => expect(messageWindow(given)).toEqual({ from, to }))
})

it('returns no messages if an end of the window is not loaded', () => {
  const messages = [2, 5, 9].map(id => ({ id }))
  expect(withinWindow(messages, { from: 2, to: 5 })).toEqual([{ id: 2 }, { id: 5 }])
  expect(withinWindow(messages, { from: 3, to: 9 })).toEqual([])
})

it.each<[string, WindowInput, boolean]>([
  ['an empty chat', input([]), false],
  ['the first message is shown', input(range(0, 20)), false],
  ['the first message is loaded, but not shown', input(range(0, 80)), true],
  ['the server has older messages', input(range(7, 20)), true],
])('returns whether there are older messages to show: %s', (_, given, more) => expect(canLoadMore(given)).toBe(more))

it('requests a part of many missing messages, starting after the target', () => {
  const missing = range(100, 9000)
  expect(nextMissingIds(range(1, 500), 20)).toHaveLength(500)
  expect(nextMissingIds(missing, 40)).toEqual(range(100, 599))
  expect(nextMissingIds(missing, 4000)).toEqual(range(4001, 4500))
  expect(nextMissingIds(missing, null)).toEqual(range(8501, 9000))
})
