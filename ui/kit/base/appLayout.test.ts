import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { useAppLayoutStore } from './appLayout.ts'

const Dialog = { render: () => null }
beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

test('closes a dialog without closing those above it', () => {
  const layout = useAppLayoutStore()
  layout.setOverlay(Dialog, { first: true })
  layout.setOverlay(Dialog, {}, 'once')
  layout.setOverlay(Dialog, {}, 'once')
  expect(layout.getOverlays()).toHaveLength(2)
  const [first] = layout.getOverlays()
  layout.closeOverlay(first!.key)
  layout.closeOverlay(first!.key)
  expect(layout.getOverlays().map(({ identifier }) => identifier)).toEqual(['once'])
  layout.clearOverlay('other')
  expect(layout.getOverlays()).toHaveLength(1)
  layout.clearOverlay()
  layout.clearOverlay()
  expect(layout.getOverlays()).toEqual([])
})

test.each([
  [1000, 300],
  [1600, 400],
  [2400, 550],
])('in a window of %i pixels, makes the navigation %i pixels wide and remembers its width', (width, size) => {
  window.innerWidth = width
  const layout = useAppLayoutStore()
  layout.initialize()
  window.innerWidth = 1600
  layout.initialize()
  expect(layout.navigationSize).toBe(size)
  layout.setNavigationSize(-10)
  expect(localStorage.getItem('navigationSize')).toBe('0')
})
