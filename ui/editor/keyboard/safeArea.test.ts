import { expect, test } from 'vitest'
import { useSafeArea } from './safeArea.ts'

test('reads the insets of the device once, and treats invalid values as 0', () => {
  const { style } = document.documentElement
  style.setProperty('--safe-area-top', '47px')
  style.setProperty('--safe-area-left', 'auto')
  const insets = { top: 47, right: 0, bottom: 0, left: 0 }
  expect(useSafeArea()).toEqual(insets)
  style.setProperty('--safe-area-top', '0px')
  expect(useSafeArea()).toEqual(insets)
})
