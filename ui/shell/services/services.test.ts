import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { provideRouter } from '#client/navigation/router.ts'
import { config } from '#ui/kit/base/config.ts'
import { ErrorReportingPlugin } from './errorReporting.ts'
import { SessionReplayPlugin } from './sessionReplay.ts'

test('the services report where an event happened, but nothing that a user wrote', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const send = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response())
  const component = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/activate', name: 'guest:activate', component }],
  })
  provideRouter(router)
  Object.assign(config, {
    UseErrorReporting: true,
    errorReportingAddress: 'https://errors.example/project',
    sessionReplayAddress: 'https://replay.example',
    sessionReplayApp: 'mirevo',
  })
  const app = createApp(component).use(ErrorReportingPlugin, { router }).use(SessionReplayPlugin)
  await router.push('/activate?email=ada@example.org&token=secret')
  document.body.innerHTML = '<button class="send-button"><i>My secret text</i></button>'
  document.querySelector('i')!.click()
  app.config.errorHandler!(new TypeError('Not sent: my secret text'), null, '')

  const sent = send.mock.calls.map(([address, options]) => [String(address), JSON.parse(String(options!.body))])
  expect(JSON.stringify(sent)).not.toMatch(/secret|ada@/)
  const replay = expect.stringMatching(/^https:\/\/replay\.example\/mirevo\//)
  expect(sent).toEqual([
    ['https://errors.example/project', expect.objectContaining({ kind: 'navigation', page: 'guest:activate' })],
    [replay, expect.objectContaining({ page: 'guest:activate' })],
    [replay, expect.objectContaining({ pressed: 'send-button' })],
    [
      'https://errors.example/project',
      expect.objectContaining({ kind: 'error', name: 'TypeError', sessionURL: replay }),
    ],
  ])
})
