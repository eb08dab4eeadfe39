import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { pageStorage } from '../util/stored.ts'
import { useFeaturesStore } from './features.ts'

it('stores on this client which features are switched on', () => {
  setActivePinia(createPinia())
  const { $reset, hasFeature, restoreSwitchedFeatures, setMyFeatures, toggleFeature } = useFeaturesStore()
  setMyFeatures([3])
  const steps: [number, boolean, string][] = [
    [7, false, ''],
    [7, true, '7'],
    [7, true, '7'],
    [70, true, '7,70'],
    [7, false, '70'],
  ]
  for (const [id, on, kept] of steps) {
    toggleFeature(id, on)
    expect([hasFeature(id), pageStorage.get('features')]).toEqual([on, kept])
  }
  expect(hasFeature(3)).toBe(true)

  $reset()
  restoreSwitchedFeatures()
  expect([3, 7, 70].filter(hasFeature)).toEqual([70])
})
