import { expect, test } from 'vitest'
import { clickSelectionRange } from './clickSelectionRange.ts'

const text = 'one two, three\n\nשלום 42.5'
test.each([
  [5, 1, ''],
  [5, 2, 'two'],
  [7, 2, 'two'],
  [0, 2, 'one'],
  [14, 2, 'three'],
  [15, 2, ''],
  [18, 2, 'שלום'],
  [23, 2, '42.5'],
  [5, 3, 'one two, three'],
  [15, 3, ''],
  [25, 3, 'שלום 42.5'],
])('at %d, click %d selects %j', (index, clicks, selected) => {
  const [from, to] = clickSelectionRange(text, index, clicks)
  expect(text.slice(from, to)).toBe(selected)
})
