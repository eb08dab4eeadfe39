import { expect, it } from 'vitest'
import { compileSelector, type MatchNode, matchesSelector, selectorSpecificity } from './selectors.ts'

const node = (name: string, parent: MatchNode | null): MatchNode => {
  const [tagName, ...classes] = name.split('.')
  return { tagName: tagName!, classes: new Set(classes), parent }
}
/** Creates nested elements, and returns the innermost one. */
const chain = (...names: string[]) => names.reduce((parent: MatchNode | null, name) => node(name, parent), null)!

const list = chain('div', 'ul.a.b', 'li.c', 'span')
it.each([
  ['span', true],
  ['*', true],
  ['div span', true],
  ['li > span', true],
  ['li>span', false],
  ['ul > span', false],
  ['ul.a.b li > span', true],
  ['ul.a.x span', false],
  ['body > ul span', true],
  ['body', false],
  ['span:empty', true],
  ['span:after', true],
  ['span::after', false],
  ['span:hover', false],
  ['span:not(.x)', false],
  ['#x', false],
  ['[title]', false],
])('%s matches the element: %s', (selector, matches) => {
  const compiled = compileSelector(selector)
  expect(!!compiled && matchesSelector(compiled, list)).toBe(matches)
})

it('calculates the specificity from IDs, classes and tags', () =>
  expect(['#a.b ul > li.c:empty', '*', 'p::before'].map(selectorSpecificity)).toEqual([
    [1, 2, 2],
    [0, 0, 0],
    [0, 0, 1],
  ]))
