import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h, nextTick, provide, type Ref, ref } from 'vue'
import * as P from '#protocol'
import { connectionPhase } from '#client/session/phase.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { settings, updateSettings } from '#client/settings.ts'
import { mount } from '#ui/testing.ts'
import { IS_ONLINE, useOnlineStatus } from '../useOnlineStatus.ts'
import AlertBox from './AlertBox.vue'
import Banner from './Banner.vue'
import ClientDisconnection from './ClientDisconnection.vue'
import TimerMeter from './TimerMeter.vue'
import { usePauseWhileCovered } from './usePauseWhileCovered.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const textOf = (root: Element) => root.textContent!.replace(/\s+/g, ' ').trim()

test.each([
  [{ from: 0, to: 10 }, 10, [0, 1, 10]],
  [{ from: 61, to: 59 }, 10, [61, 60, 59]],
])('a meter with %o counts the seconds and stops at its end', async ({ from, to }, seconds, some) => {
  const heard: number[] = []
  const { find } = await mount(TimerMeter, { from, to, onTimeChange: (value: number) => heard.push(value) })
  expect(textOf(find('.timer-meter__fill')!)).toBe(from < 60 ? `${from}s` : '1m')
  await vi.advanceTimersByTimeAsync(seconds * 1000 + 5000)
  expect(heard).toEqual(expect.arrayContaining(some))
  expect(heard).toHaveLength(Math.abs(from - to) + 1)
  expect(find('.timer-meter__fill--finished')).not.toBeNull()
})

test('with reduced motion, the ring of a meter changes every second', async () => {
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: query.includes('reduced-motion'), addEventListener() {} }))
  const { el } = await mount(TimerMeter, { from: 300, to: 0 })
  const fill = () => el.style.getPropertyValue('--timer-meter-fill')
  await vi.advanceTimersByTimeAsync(500)
  expect(fill()).toBe('100%')
  await vi.advanceTimersByTimeAsync(75_000)
  expect(fill()).toBe('75%')
})

test('the banner shows the status of the service or the countdown to a reload', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const { root, find } = await mount(Banner)
  const connection = useConnectionStore()
  expect(textOf(root)).toBe('')
  connection.status = { status: 'warning', heading: 'Soon', body: 'We are working.' }
  await nextTick()
  expect([textOf(root), find('.banner--warning') !== null]).toEqual(['Soon: We are working.', true])

  connection.goingToReload = true
  await nextTick()
  const timeLeft = () => /version in (.*?)\./.exec(textOf(root))![1]
  await vi.advanceTimersByTimeAsync(0)
  expect([timeLeft(), find('.banner--warning')]).toEqual(['5m 0s', null])
  await vi.advanceTimersByTimeAsync(240_000)
  expect(timeLeft()).toBe('1m 0s')
  await vi.advanceTimersByTimeAsync(1000)
  expect([timeLeft(), reload.mock.calls.length]).toEqual(['59s', 0])
  await vi.advanceTimersByTimeAsync(59_000)
  expect(reload).toHaveBeenCalledOnce()
})

test('a double click closes only one alert, not the next one, which is still unread', async () => {
  const { find } = await mount(AlertBox)
  const alerts = useAlertStore()
  for (const title of ['First', 'Second']) alerts.addErrorAlert(title, '')
  for (const detail of [1, 2]) {
    await vi.advanceTimersByTimeAsync(500)
    find('.alert-component__button')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
  }
  expect(alerts.alerts).toHaveLength(1)
})

test('alerts close after opening their page, and can be cleared together', async () => {
  const { root, find, router } = await mount(AlertBox, {}, { path: '/here' })
  const alerts = useAlertStore()
  alerts.addErrorAlert('Error', 'It failed.')
  alerts.addNotificationAlert('News', 'Somebody wrote.', { path: '/there' })
  await nextTick()
  expect([...root.querySelectorAll('.alert-component__title')].map(textOf)).toEqual(['News', 'Error'])
  find('a.alert-component--navigable')!.click()
  await vi.advanceTimersByTimeAsync(500)
  expect([alerts.alerts.length, router.currentRoute.value.path]).toEqual([1, '/there'])
  expect(find('.alert-box__control')).toBeNull()

  // An alert for the current page isn't a link, but a click still closes it.
  alerts.addNotificationAlert('Here', '', { name: 'anywhere' })
  alerts.addErrorAlert('Third', '')
  await nextTick()
  expect(find('a.alert-component')).toBeNull()
  find('.alert-component--info')!.click()
  expect(alerts.alerts.map(({ title }) => title)).toEqual(['Third', 'Error'])
  await nextTick()
  find('.alert-box__control')!.click()
  expect(alerts.alerts).toEqual([])
})

test('the timers of alerts are paused while a notice covers the page', async () => {
  const isCovered = ref(false)
  await mount({
    setup() {
      usePauseWhileCovered(isCovered)
      return () => null
    },
  })
  const alerts = useAlertStore()
  const titles = () => alerts.alerts.map(({ title }) => title)
  alerts.addErrorAlert('Before', '')
  await vi.advanceTimersByTimeAsync(9000)
  isCovered.value = true
  await nextTick()
  alerts.addErrorAlert('Below', '')
  await vi.advanceTimersByTimeAsync(60_000)
  isCovered.value = false
  await vi.advanceTimersByTimeAsync(9900)
  expect(titles()).toEqual(['Below', 'Before'])
  await vi.advanceTimersByTimeAsync(100)
  expect(titles()).toEqual([])
})

test('the notice shows why the page does not work', async () => {
  const online = ref(true)
  const { root, find } = await mount({
    setup() {
      provide(IS_ONLINE, online)
      return () => h(ClientDisconnection)
    },
  })
  const [connection, initialization] = [useConnectionStore(), useInitializationStore()]
  const manualReconnect = vi.spyOn(connection, 'manualReconnect').mockResolvedValue(true)
  const shown = () => nextTick().then(() => textOf(root))
  const dots = () => root.querySelectorAll('.client-disconnection__ellipsis--show').length
  const counts = []
  for (let at = 0; at < 5; at++, await vi.advanceTimersByTimeAsync(500)) counts.push(dots())
  expect(counts).toEqual([0, 1, 2, 3, 0])

  online.value = false
  expect(await shown()).toMatch(/^You're Offline.*connection\.$/)
  online.value = true
  await vi.advanceTimersByTimeAsync(0)
  expect(manualReconnect).toHaveBeenCalledOnce()

  initialization.isInitializing = false
  connectionPhase.value = 'retryingInBackground'
  expect(await shown()).toMatch(/^Disconnected.*Reconnect$/)
  expect(root.querySelectorAll('.fullscreen-notice__prompt > p')).toHaveLength(2)
  manualReconnect.mockReturnValue(new Promise(resolve => setTimeout(resolve, 2000, false)))
  find('.cta-button')!.click()
  expect(await shown()).toMatch(/^reconnecting/)
  await vi.advanceTimersByTimeAsync(2000)
  expect(await shown()).toMatch(/Reconnect$/)

  initialization.bootError = P.Error.Error.Call(new P.Error.Call({ site: new P.Error.SiteId(42) }))
  expect(await shown()).toMatch(/wrong... Please contact us if this persists. Error Code: 42/)
  initialization.bootError = 'An unexpected error has occurred.'
  online.value = false
  expect(await shown()).toMatch(/persists. Reconnect$/)
})

test('the page counts as online without a network only if the server is on this machine', async () => {
  const { webHost } = settings
  let online!: Readonly<Ref<boolean>>
  await mount({
    setup() {
      online = useOnlineStatus()
      return () => null
    },
  })
  dispatchEvent(new Event('offline'))
  expect(online.value).toBe(false)
  dispatchEvent(new Event('online'))
  expect(online.value).toBe(true)
  updateSettings({ webHost: 'localhost:4760' })
  dispatchEvent(new Event('offline'))
  expect(online.value).toBe(true)
  updateSettings({ webHost })
})

test('reconnects once when the page becomes visible, even if the application was started twice', async () => {
  await mount(Banner)
  const connection = useConnectionStore()
  const start = vi.spyOn(socketConnection, 'start').mockImplementation(() => {})
  connection.watchPlatformVisibility()
  connection.watchPlatformVisibility()
  connection.isPaused = true
  document.dispatchEvent(new Event('visibilitychange'))
  expect(start).toHaveBeenCalledOnce()
})
