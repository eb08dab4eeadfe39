import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import { usePendingRoute } from './usePendingRoute.ts'

test('no navigation is pending when the user returns to the current page, or is redirected there', async () => {
  let pendingRoute!: ReturnType<typeof usePendingRoute>
  const setup = () => {
    pendingRoute = usePendingRoute()
    return () => null
  }
  const { router } = await mount({ setup }, {}, { path: '/chat' })
  let finishLoading = () => {}
  router.beforeEach(({ path }) => {
    if (path === '/refused') return '/chat'
    if (path === '/slow') return new Promise<void>(resolve => (finishLoading = resolve))
  })

  const slow = router.push('/slow')
  await expect.poll(() => pendingRoute.value?.path).toBe('/slow')
  await router.push('/chat')
  expect(pendingRoute.value).toBeNull()
  finishLoading()
  await slow
  expect(router.currentRoute.value.path).toBe('/chat')

  await router.push('/refused')
  expect(pendingRoute.value).toBeNull()
})
