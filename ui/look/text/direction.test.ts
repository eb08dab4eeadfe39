import { expect, it } from 'vitest'
import { directionOf, visualRunsOf } from './direction.ts'

it.each([
  ['12. abc שלום', 'ltr'],
  ['«שלום» abc', 'rtl'],
  ['٣ مرحبا', 'rtl'],
  ['\u200fabc', 'rtl'],
  ['12 – 3!', null],
])('derives the direction of %j from its first letter', (text, expected) => {
  expect(directionOf(text)).toBe(expected)
})

it.each([
  ['abc def', 'ltr', ['abc def']],
  ['שלום abc.', 'rtl', ['.', 'abc', 'שלום ']],
  ['abc שלום 12 עולם!', 'ltr', ['abc ', ' עולם', '12', 'שלום ', '!']],
  ['', 'rtl', []],
] as const)('orders the runs of %j in a line with the direction "%s"', (text, direction, expected) => {
  expect(visualRunsOf(text, direction).map(({ start, end }) => text.slice(start, end))).toEqual(expected)
})
