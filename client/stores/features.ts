import { defineStore } from 'pinia'
import { shallowReactive } from 'vue'
import type * as P from '#protocol'
import { LocatedError, UserFacingError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { pageStorage } from '../util/stored.ts'
import { registerReset } from './resetStores.ts'

/** ID of the feature that makes accent colors neutral. */
export const NEUTRAL_ACCENT_FEATURE_ID = 7

const STORAGE_KEY = 'features'
/** Returns the IDs of the features that were switched on for this client. */
const switchedOn = () => new Set((pageStorage.get(STORAGE_KEY) ?? '').split(',').filter(Boolean))

export const useFeaturesStore = defineStore('features', () => {
  const features = shallowReactive(new Map<number, P.Feature.Feature>())
  /** IDs of the features that are enabled for the user. */
  const myFeatures = shallowReactive(new Set<number>())
  const hasFeature = (id: AnyId) => myFeatures.has(idValue(id))

  function setFeature(feature: P.Feature.Feature): void {
    if (!feature.id) throw new LocatedError('FeaturesStore', 'Feature id is undefined.')
    features.set(feature.id.value, feature)
  }
  /** Stores a changed feature until the next baseline. Rejects new features, since only the server can assign an ID. */
  async function saveFeature(feature: P.Feature.Feature): Promise<void> {
    if (!feature.id)
      throw UserFacingError.fromLocation(
        'FeaturesStore',
        "New features can't be saved yet.",
        'Feature id is undefined.',
      )
    setFeature(feature)
  }
  function setMyFeatures(ids: Iterable<AnyId>): void {
    myFeatures.clear()
    for (const id of ids) myFeatures.add(idValue(id))
  }
  function restoreSwitchedFeatures(): void {
    for (const id of switchedOn()) myFeatures.add(Number(id))
  }
  /** Switches a feature on or off, for this client only. */
  function toggleFeature(id: AnyId, on: boolean): void {
    const kept = switchedOn()
    if (on) {
      kept.add(String(idValue(id)))
      myFeatures.add(idValue(id))
    } else {
      kept.delete(String(idValue(id)))
      myFeatures.delete(idValue(id))
    }
    pageStorage.set(STORAGE_KEY, [...kept].join(','))
  }

  function $reset() {
    features.clear()
    myFeatures.clear()
  }
  return {
    features,
    myFeatures,
    hasFeature,
    setFeature,
    saveFeature,
    setMyFeatures,
    restoreSwitchedFeatures,
    toggleFeature,
    $reset,
  }
})

registerReset('signOut', useFeaturesStore)
