import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import * as P from '#protocol'
import { requesterOf } from '#client/testing.ts'
import { settings } from '#client/settings.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useFeaturesStore } from '#client/stores/features.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import OverlayLayer from '#ui/kit/overlay/OverlayLayer.vue'
import { mount } from '#ui/testing.ts'
import Features from './Features.vue'
import SaveFeature from './SaveFeature.vue'

const me = new P.Id.AccountId(1)
const record = (id: number, name: string, state?: P.Feature.State) =>
  new P.Feature.Feature({ id: new P.Id.FeatureId(id), name: new P.Common.Name(name), state })
let pinia: ReturnType<typeof createPinia>

beforeEach(() => {
  localStorage.clear()
  settings.debugAccountIds = []
  pinia = createPinia()
  setActivePinia(pinia)
  useAuthStore().requester = requesterOf(me.value)
  useAccountStore().setAccount(new P.Account.Account({ id: me, profile: new P.Account.Profile() }), null)
  const { Active, Beta, NonFunctional } = P.Feature.State
  for (const feature of [
    record(1, 'Ready', Active()),
    record(2, 'Early', Beta()),
    record(3, 'Broken', NonFunctional()),
    record(4, 'Stateless'),
  ])
    useFeaturesStore().setFeature(feature)
})

test('shows all features with edit buttons in debug mode, and otherwise only functional ones', async () => {
  const { root } = await mount(Features, {}, { pinia })
  const lines = () =>
    Array.from(root.querySelectorAll('.settings-line__name'), ({ textContent }) => textContent!.trim())
  const buttons = () => Array.from(root.querySelectorAll('.icon-button'), button => button.getAttribute('aria-label'))
  expect([lines(), buttons()]).toEqual([['Ready', 'EarlyEngineering Only', 'Tabs'], []])

  settings.debugAccountIds = [1]
  const { root: developers } = await mount(Features, {}, { pinia })
  expect(developers.querySelectorAll('.settings-line')).toHaveLength(5)
  expect(developers.querySelectorAll('.icon-button')).toHaveLength(5)
})

async function edit(feature?: P.Feature.Feature) {
  const { root } = await mount(OverlayLayer, {}, { pinia })
  useAppLayoutStore().setOverlay(SaveFeature, { feature })
  await vi.waitFor(() => expect(root.querySelector('form')).not.toBeNull())
  return {
    name: root.querySelector('input')!,
    text: () => root.querySelector('form')?.textContent ?? '',
    async save(name: string) {
      const input = root.querySelector('input')!
      input.value = name
      input.dispatchEvent(new Event('input'))
      await nextTick()
      root.querySelector('form')!.dispatchEvent(new Event('submit'))
    },
  }
}

test('saves an edited feature only if it has a name', async () => {
  const { save, text, name } = await edit(record(2, 'Early', P.Feature.State.Beta()))
  expect([name.value, text()]).toEqual(['Early', expect.stringContaining('Engineering Only')])
  await save(' ')
  await vi.waitFor(() => expect(text()).toContain('Name is a required field.'))
  await save('Late ')
  await vi.waitFor(() => expect(useAppLayoutStore().overlays).toEqual([]))
  const saved = useFeaturesStore().features.get(2)!
  expect([saved.name?.value, saved.state?.is, saved.accountId?.value]).toEqual(['Late', 'Beta', 1])
})

test('keeps the dialog open and shows the reason when a feature cannot be saved', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { save, text } = await edit()
  await save('New')
  await vi.waitFor(() => expect(text()).toContain("New features can't be saved yet."))
  expect([useAppLayoutStore().overlays.length, useFeaturesStore().features.size]).toEqual([1, 4])
})
