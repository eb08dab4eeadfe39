import { toReactive } from '@vueuse/core'
import {
  computed,
  type InjectionKey,
  type MaybeRefOrGetter,
  provide,
  type Ref,
  toRefs,
  toValue,
  watchEffect,
} from 'vue'
import { useRoute } from 'vue-router'
import type * as P from '#protocol'
import { routeParamNumber } from '#client/navigation/params.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useExperienceStore } from '#client/stores/experience.ts'
import { NEUTRAL_ACCENT_FEATURE_ID, useFeaturesStore } from '#client/stores/features.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { type Color, ColorUtil } from '../base/colorUtil.ts'
import { useThemeStore } from '../base/theme.ts'
import { useCurrentGroup } from '../group/useGroup.ts'
import { accentPalette, deriveAccent } from './derive.ts'

type Explicit = MaybeRefOrGetter<P.Rgb.Color | null | undefined>
interface Colored {
  accentColor: { getAccentColor(): P.Rgb.Color }
}
/** Injection key of the safe accent color, which each accent palette provides. */
export const ACCENT_KEY: InjectionKey<Readonly<Ref<string>>> = Symbol('accent')

/** Returns the given accent color, or that of the app, group, profile or experience that the user is viewing. */
export function useAccentColor(explicit?: Explicit) {
  if (explicit !== undefined) return { accentColor: computed(() => toValue(explicit) ?? null) }
  const [accounts, dock, experiences, groups] = [
    useAccountStore(),
    useDockStore(),
    useExperienceStore(),
    useGroupStore(),
  ]
  const { groupProfile } = useCurrentGroup()
  const route = useRoute()

  function findColored(): Colored | null {
    const { lastApp } = dock
    const ofApp = lastApp?.name === 'group' ? groups.getGroupProfile(lastApp.id) : lastApp && accounts.activeProfile
    if (ofApp ?? groupProfile.value) return ofApp ?? groupProfile.value
    for (const [parameter, get] of [
      ['profile', accounts.getProfile],
      ['experience', experiences.getExperience],
    ] as const)
      if (parameter in route.params) {
        const id = routeParamNumber(route, parameter)
        return id === null ? null : get(id)
      }
    return accounts.activeProfile
  }
  return { accentColor: computed(() => findColored()?.accentColor.getAccentColor() ?? ColorUtil.DEFAULT_ACCENT_COLOR) }
}

export function useAccentColors(explicit?: Explicit) {
  const { accentColor } = useAccentColor(explicit)
  const [layout, theme] = [useAppLayoutStore(), useThemeStore()]
  const colors = computed(() => deriveAccent(accentColor.value, { dark: theme.darkMode, mobile: layout.isMobile }))
  return { accentColor, ...toRefs(toReactive(colors)) }
}

/** Returns the CSS custom properties for a region with its own accent color. Set them on its element. */
export function useAccentPalette(explicit?: Explicit) {
  const { accentColor, safeAccentColor } = useAccentColors(explicit)
  const [features, layout, theme] = [useFeaturesStore(), useAppLayoutStore(), useThemeStore()]
  provide(ACCENT_KEY, safeAccentColor)
  const palette = computed(() =>
    accentPalette(accentColor.value, {
      dark: theme.darkMode,
      mobile: layout.isMobile,
      neutral: features.hasFeature(NEUTRAL_ACCENT_FEATURE_ID),
    }),
  )
  return { accentColor, palette }
}

/** Sets the color of the system's frame around the page, dark enough for white text. */
export function useThemeColorMeta(color: MaybeRefOrGetter<Color | null>) {
  watchEffect(() => {
    const hex = ColorUtil.toHex(toValue(color) ?? ColorUtil.DEFAULT_ACCENT_COLOR)
    const content = ColorUtil.readableColorIsBlack(hex) ? ColorUtil.darken(hex, 0.2) : hex
    for (const hint of document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')) hint.content = content
  })
}
