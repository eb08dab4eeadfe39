import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useAuthStore } from '../session/auth.ts'
import { useConnectionStore } from '../session/connection.ts'
import { createTextElement, requesterOf } from '../testing.ts'
import { useAlertStore } from './alert.ts'
import { useDraftStore } from './draft.ts'
import { useSoundStore } from './sound.ts'
import { useSplashscreenStore } from './splashscreen.ts'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('shows the newest alert first, each for ten seconds or until it is closed', () => {
  const store = useAlertStore()
  store.addErrorAlert('A', '')
  vi.advanceTimersByTime(4000)
  store.addNotificationAlert('B', '', '/friends')
  store.addErrorAlert('C', '')
  store.removeAlert(store.alerts[0]!.identifier)
  const titles = () => store.alerts.map(({ title }) => title)
  expect(titles()).toEqual(['B', 'A'])
  vi.advanceTimersByTime(6000)
  expect(titles()).toEqual(['B'])
  vi.advanceTimersByTime(4000)
  expect(titles()).toEqual([])
})

it('hides the splash window once, at the latest after the timeout', () => {
  const hideSplashScreen = vi.fn(async () => {})
  vi.stubGlobal('shellBridge', { hideSplashScreen })
  const store = useSplashscreenStore()
  store.setSplashscreenTimeout()
  vi.advanceTimersByTime(2999)
  expect(hideSplashScreen).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  store.hideSplashscreen()
  expect(hideSplashScreen).toHaveBeenCalledTimes(1)
})

it('plays the sound at most once a second', () => {
  const play = vi.fn(() => Promise.reject(new Error('The page was not touched yet')))
  vi.stubGlobal(
    'Audio',
    class {
      play = play
    },
  )
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { initialize, playNotificationSound } = useSoundStore()
  initialize()
  for (const wait of [0, 999, 1]) {
    vi.advanceTimersByTime(wait)
    playNotificationSound()
  }
  expect(play).toHaveBeenCalledTimes(2)
})

it('keeps a draft until it is deleted', () => {
  const { getDraft, setDraft } = useDraftStore()
  setDraft('chat', createTextElement('Hel'))
  expect(getDraft('chat')).toEqual(createTextElement('Hel'))
  setDraft('chat', null)
  expect(getDraft('chat')).toBeNull()
})

it('keeps separate drafts for each profile', () => {
  const { getDraft, setDraft } = useDraftStore()
  const auth = useAuthStore()
  auth.requester = requesterOf(1)
  setDraft('chat', createTextElement('From home'))
  auth.requester = requesterOf(2)
  expect(getDraft('chat')).toBeNull()
  setDraft('chat', createTextElement('From home, and more'), 1)
  setDraft('chat', createTextElement('At work'))
  auth.requester = requesterOf(1)
  expect(getDraft('chat')).toEqual(createTextElement('From home, and more'))
})

it('shows a warning about the service until its status is normal again', async () => {
  const warning = { status: 'warning', heading: 'Slow', body: 'We are on it.' }
  const files: unknown[] = [{ 'app.mirevo.example': warning }, {}, { 'app.mirevo.example': { status: 'success' } }]
  vi.stubGlobal('shellBridge', { getStatus: async () => files.shift() })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const store = useConnectionStore()
  store.initialize()
  await vi.advanceTimersByTimeAsync(0)
  expect(store.banner).toEqual(warning)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(store.banner).toEqual(warning)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(store.showBanner).toBe(false)
})
