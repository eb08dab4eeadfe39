import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as P from '#protocol'
import { requester } from '../identity/requester.ts'
import { toStoredText } from '../model/chat/elementText.ts'
import { createTextElement, requesterOf } from '../testing.ts'
import { useDraftStore } from './draft.ts'
import { deleteSessionDrafts } from './storedDrafts.ts'

/** Opens a window of a signed-in user, with the drafts that earlier windows have stored. */
async function openWindow(deviceId = 2) {
  const { identity, ...others } = requesterOf()
  const device = new P.Id.DeviceId(deviceId)
  requester.value = Object.assign(requesterOf(), others, {
    identity: new P.Auth.Identity({ ...identity, deviceId: device }),
  })
  const drafts = useDraftStore(createPinia())
  await drafts.syncWithStorage()
  return drafts
}
type Window = Awaited<ReturnType<typeof openWindow>>
const write = (window: Window, text: string | null) =>
  window.setDraft('chat', text === null ? null : createTextElement(text), 1)
const shown = (window: Window) => window.getDraft('chat', 1)
const comeToFront = async (window: Window) => {
  await window.syncWithStorage()
  return shown(window)
}

beforeEach(() => setActivePinia(createPinia()))
afterEach(async () => (await openWindow(99)).$reset())

it('keeps a separate draft in each of two windows, and shows the latest one first in a new window', async () => {
  const [one, two] = [await openWindow(), await openWindow()]
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now())
  write(one, 'One')
  write(two, 'T')
  clock.mockReturnValue(Date.now() + 1)
  write(two, 'Two')
  clock.mockRestore()
  expect(await comeToFront(one)).toEqual(createTextElement('One'))
  expect(await comeToFront(two)).toEqual(createTextElement('Two'))

  const next = await openWindow()
  expect(shown(next)).toEqual(createTextElement('Two'))
  write(next, null)
  expect(await comeToFront(next)).toEqual(createTextElement('One'))
  expect(await comeToFront(two)).toEqual(createTextElement('One'))
})

it('adopts changes that another window makes to the same draft, even if the clock was set back', async () => {
  const [one, two] = [await openWindow(), await openWindow()]
  write(one, 'Half a')
  expect(await comeToFront(two)).toEqual(createTextElement('Half a'))
  const clock = vi.spyOn(Date, 'now').mockReturnValue(1)
  write(two, 'Half a thought')
  expect(await comeToFront(one)).toEqual(createTextElement('Half a thought'))
  write(two, null)
  expect(await comeToFront(one)).toBeNull()
  clock.mockRestore()
})

it('deletes all drafts on sign-out, except those written after a later sign-in', async () => {
  write(await openWindow(), 'Before')
  const next = await openWindow(3)
  next.$reset()
  write(await openWindow(3), 'After')
  await deleteSessionDrafts({ emailId: 3, deviceId: 2 })
  expect(shown(await openWindow(3))).toEqual(createTextElement('After'))
})

it('does not restore a deleted draft if the page closes before the database has deleted it', async () => {
  const window = await openWindow()
  write(window, 'Regretted')
  expect(shown(await openWindow())).toEqual(createTextElement('Regretted'))
  const lost = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
    throw new DOMException('The page has gone', 'AbortError')
  })
  write(window, null)
  await vi.waitFor(() => expect(lost).toHaveBeenCalled())
  // The draft stays hidden while the database can't delete it.
  expect(await comeToFront(window)).toBeNull()
  lost.mockRestore()
  expect(shown(await openWindow())).toBeNull()
})

it('imports drafts from local storage, and shows them even if the disk is full', async () => {
  localStorage.setItem('drafts', JSON.stringify([['1/chat', toStoredText(createTextElement('Old'))]]))
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError')
  })
  expect(shown(await openWindow())).toEqual(createTextElement('Old'))
  put.mockRestore()
  expect(shown(await openWindow())).toEqual(createTextElement('Old'))
  expect(localStorage.getItem('drafts')).toBeNull()
  expect(shown(await openWindow())).toEqual(createTextElement('Old'))
})
