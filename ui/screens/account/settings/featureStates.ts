import type * as P from '#protocol'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'

export type FeatureStateKind = P.Feature.State['is']
const KEYS: Record<FeatureStateKind, TextKeyIn<'modules.features.kind'>> = {
  Active: 'active',
  Beta: 'beta',
  Inactive: 'inactive',
  NonFunctional: 'nonFunctional',
}
/** Feature states, in the order of the menu. */
export const FEATURE_STATES = Object.keys(KEYS) as FeatureStateKind[]
export const featureStateName = (kind: FeatureStateKind) => t(`modules.features.kind.${KEYS[kind]}`)

/** Returns the functional features, or all of them in debug mode. */
export const listedFeatures = (features: Iterable<P.Feature.Feature>, isDebugMode: boolean) =>
  [...features].filter(({ state }) => isDebugMode || (state && state.is !== 'NonFunctional'))
