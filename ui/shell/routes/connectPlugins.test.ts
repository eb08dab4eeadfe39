import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { RouterPlugins } from '#client/navigation/plugins.ts'
import { provideRouter } from '#client/navigation/router.ts'
import { releaseQueue } from '#client/stores/afterInitialization.ts'
import { connectRouterPlugins } from './connectPlugins.ts'
import { startDeepLinkListener } from './deepLinks.ts'

async function open() {
  const component = { render: () => null }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:any(.*)*', component }] })
  provideRouter(router)
  await router.push('/start')
  await connectRouterPlugins(router)
  return { router, path: () => router.currentRoute.value.fullPath }
}

test('runs all hooks before a navigation and follows the last redirect', async () => {
  const { router, path } = await open()
  const [heard, asked] = [vi.fn(), vi.fn()]
  const sendTo = (name: string, target: string) =>
    RouterPlugins.registerPlugin({
      name,
      async onBeforeRouting(to) {
        asked(name)
        return to.path === '/page' ? target : undefined
      },
    })
  sendTo('first', '/one')
  sendTo('second', '/two')
  RouterPlugins.registerPlugin({ name: 'third', onBeforeRouting: async () => undefined, onAfterRouting: heard })
  await router.push('/page')
  expect(path()).toBe('/two')
  expect(asked.mock.calls.flat()).toEqual(['first', 'second', 'first', 'second'])
  expect(heard.mock.calls.map(([to, from, failure]) => [to.path, from.path, failure])).toEqual([
    ['/two', '/start', undefined],
  ])
  for (const name of ['first', 'second', 'third']) RouterPlugins.unregisterPlugin(name)
})

test('opens the page of a deep link after initialization', async () => {
  const { path } = await open()
  let openAddress = (_: string) => {}
  startDeepLinkListener({ onOpened: async listener => (openAddress = listener) })
  openAddress('https://app.example/groups/7/chat?token=secret#x')
  await new Promise(resolve => setTimeout(resolve))
  expect(path()).toBe('/start')
  releaseQueue()
  await vi.waitFor(() => expect(path()).toBe('/groups/7/chat'))
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  openAddress('no address')
  await vi.waitFor(() => expect(log).toHaveBeenCalled())
  expect(path()).toBe('/groups/7/chat')
})
