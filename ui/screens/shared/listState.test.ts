import { expect, test } from 'vitest'
import { type ListStateInput, listStateOf } from './listState.ts'

test.each<[string, ListStateInput]>([
  ['signedOut', { signedOut: true, loading: true, shown: 0 }],
  ['loading', { loading: true, error: 'Earlier failure', shown: 3 }],
  ['failed', { error: 'No connection', shown: 3 }],
  ['empty', { total: 0, query: 'ann', shown: 0 }],
  ['nothingFound', { total: 2, query: 'ann', shown: 0 }],
  ['nothingFound', { query: 'ann', shown: 0 }],
  ['empty', { query: '', shown: 0 }],
  ['list', { query: 'ann', shown: 1 }],
])('%s: %o', (state, input) => expect(listStateOf(input)).toBe(state))
