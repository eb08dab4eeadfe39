import { afterEach, expect, it } from 'vitest'
import { createVarResolver } from './customProperties.ts'

afterEach(() => document.body.removeAttribute('style'))

it('replaces custom properties with their values on the body, or with their fallbacks', () => {
  document.body.style.cssText = '--size: 2px; --empty: '
  const resolve = createVarResolver()
  expect(
    [
      'var(--size) solid',
      'a var(--none, rgb(1, var(--size), 3)) b var(--size)',
      'var(--empty, 4px)',
      'var(--none)',
      'var(--none, 4px)',
    ].map(resolve),
  ).toEqual(['2px solid', 'a rgb(1, 2px, 3) b 2px', '4px', '', '4px'])
  expect(resolve.isCurrent()).toBe(true)
  document.body.style.setProperty('--none', '1px')
  expect(resolve.isCurrent()).toBe(false)
})
