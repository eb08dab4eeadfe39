import { defineStore } from 'pinia'
import { reactive } from 'vue'
import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import { type AnyId, idValue } from '../util/ids.ts'

/** Turns the accent colours neutral. */
export const NEUTRAL_ACCENT_FEATURE_ID = 7

export const useFeaturesStore = defineStore('features', () => {
  const features = reactive(new Map<number, P.Feature.Feature>()) as Map<number, P.Feature.Feature>
  /** Those that are on for the user. */
  const myFeatures = reactive(new Set<number>())
  const hasFeature = (id: AnyId) => myFeatures.has(idValue(id))
  const setFeature: (feature: P.Feature.Feature) => void = unbuilt
  const saveFeature: (feature: P.Feature.Feature) => void = unbuilt
  const setMyFeatures: (ids: Iterable<AnyId>) => void = unbuilt
  /** On this client only. */
  const toggleFeature: (id: AnyId, on: boolean) => void = unbuilt
  function $reset() {
    features.clear()
    myFeatures.clear()
  }
  return { features, myFeatures, hasFeature, setFeature, saveFeature, setMyFeatures, toggleFeature, $reset }
})
