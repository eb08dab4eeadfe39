import { expect, onTestFinished, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import { eventBus } from '../base/eventBus.ts'
import MRouterLink from './MRouterLink.vue'

function announcements() {
  const heard: unknown[] = []
  const listen = (event: unknown) => heard.push(event)
  eventBus.on('*', listen)
  onTestFinished(() => eventBus.off('*', listen))
  return heard
}

test('emits the direction of a navigation', async () => {
  const heard = announcements()
  const { el, set, router } = await mount(MRouterLink, { to: '/groups' })
  el.click()
  await set({ direction: 'backward' })
  el.click()
  expect(heard).toEqual(['NAVIGATING_NONE', 'NAVIGATING_BACKWARD'])
  await expect.poll(() => router.currentRoute.value.path).toBe('/groups')
})

test('with `programmatic`, calls back after the navigation, and leaves modified clicks to the browser', async () => {
  const heard = announcements()
  const afterNavigation = vi.fn(() => router.currentRoute.value.path)
  const { el, router } = await mount(MRouterLink, {
    to: '/groups',
    direction: 'forward',
    programmatic: true,
    afterNavigation,
  })
  expect(el.getAttribute('href')).toBe('/groups')
  const forBrowser = new MouseEvent('click', { ctrlKey: true, cancelable: true })
  el.dispatchEvent(forBrowser)
  expect([forBrowser.defaultPrevented, heard]).toEqual([false, []])
  el.click()
  expect(heard).toEqual(['NAVIGATING_FORWARD'])
  expect(afterNavigation).not.toHaveBeenCalled()
  await expect.poll(() => afterNavigation.mock.results[0]?.value).toBe('/groups')
})
