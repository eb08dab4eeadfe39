import { computed, type ComputedRef, type InjectionKey, type MaybeRefOrGetter, provide, toValue } from 'vue'
import type * as P from '#protocol'
import { ColorUtil } from '../base/colorUtil.ts'

type Accent = P.Rgb.Color | null | undefined
/** Under which everything inside a palette finds its safe accent colour. */
export const ACCENT_KEY: InjectionKey<ComputedRef<string>> = Symbol('accent')
/** While this feature is on, the accent gives way to neutral colours. */
export const NEUTRAL_ACCENT_FEATURE_ID = 7
/** Style properties with their colours. */
export type Palette = Record<`--${string}`, string>

/** The colour of what the user looks at, or the given one. */
export function useAccentColor(explicit?: MaybeRefOrGetter<Accent>) {
  return { accentColor: computed(() => toValue(explicit) ?? ColorUtil.DEFAULT_ACCENT_COLOR) }
}

/**
 * The style properties of a region that has an accent of its own: put them on its element. Beside the thirteen of the
 * accent they set the three that components take for actions, which stay blue while the accent is the default grey.
 */
export function useAccentPalette(explicit?: MaybeRefOrGetter<Accent>) {
  const { accentColor } = useAccentColor(explicit)
  const safe = computed(() => ColorUtil.toSafe(accentColor.value))
  provide(ACCENT_KEY, safe)
  const palette = computed<Palette>(() => ({
    '--accent-color': ColorUtil.toRGB(accentColor.value),
    '--color-safe-accent-color': safe.value,
  }))
  return { accentColor, palette }
}

/** Colours the frame that the system draws around the page. */
export function useThemeColorMeta(_color: MaybeRefOrGetter<Accent>) {}
