import { clamp } from '@vueuse/core'
import { type ComputedRef, computed, type Ref, ref, type WritableComputedRef, watch } from 'vue'
import * as P from '#protocol'
import { useStoredValue } from '#client/util/stored.ts'
import { ColorUtil } from '../../base/colorUtil.ts'
import { createInjectionContext } from '../../base/injectionContext.ts'
import { useRateLimit } from '../useRateLimit.ts'
import { lookColorsEqual, lookColorToCSS } from './lookColor.ts'

export type ColorPickerUpdateStrategy = 'debounce' | 'immediate' | 'throttle'
/** Hue in degrees and the other values in percent, possibly with fractions. */
export interface ColorPickerState {
  hue: number
  saturation: number
  luminosity: number
  opacity: number
}
/** Text format in all color pickers: 'hex' or 'rgb'. */
export const pickerMode = useStoredValue('__mir-color-picker-mode', 'rgb')

interface ColorPickerOptions {
  color: Readonly<Ref<P.Look.Color | null | undefined>>
  onUpdate(color: P.Look.Color): void
  updateStrategy: Readonly<Ref<ColorPickerUpdateStrategy | undefined>>
}
interface ColorPickerContext {
  parsedColor: Ref<ColorPickerState>
  hue: WritableComputedRef<number>
  saturation: WritableComputedRef<number>
  luminosity: WritableComputedRef<number>
  opacity: WritableComputedRef<number>
  solidColor: ComputedRef<string>
  colorWithOpacity: ComputedRef<string>
  hueString: ComputedRef<string>
  setColorFromColorString(text: string, keepOpacity: boolean): void
}

/** In milliseconds. */
const UPDATE_INTERVAL = 500
const MAXIMUM: ColorPickerState = { hue: 360, saturation: 100, luminosity: 100, opacity: 100 }

/** Rounds a number, since colors can't be parsed with exponents, which very small numbers have. */
const plain = (value: number) => Number(value.toFixed(6))
const toText = ({ hue, saturation, luminosity, opacity }: ColorPickerState) =>
  `hsla(${plain(hue)}, ${plain(saturation)}%, ${plain(luminosity)}%, ${plain(opacity / 100)})`

function toState(text: string): ColorPickerState {
  const { hue, saturation, lightness, alpha } = ColorUtil.parseToHSLA(text)
  return { hue, saturation: saturation * 100, luminosity: lightness * 100, opacity: clamp(alpha, 0, 1) * 100 }
}
function toLookColor(state: ColorPickerState) {
  const { Blue, Color, Green, Opacity, Red } = P.Look
  const { red, green, blue } = ColorUtil.parseToRGBA(toText(state))
  return new Color(new Red(red), new Green(green), new Blue(blue), new Opacity(Math.round(state.opacity)))
}

export function useColorPickerContext({ color, onUpdate, updateStrategy }: ColorPickerOptions): ColorPickerContext {
  const parsedColor = ref<ColorPickerState>({ hue: 0, saturation: 0, luminosity: 0, opacity: 100 })

  watch(
    color,
    bound => {
      if (!bound) {
        parsedColor.value = { hue: 0, saturation: 100, luminosity: 50, opacity: 100 }
        return
      }
      // The bound color is rounded. If it replaced the edited one, the hue would drift while dark shades are dragged.
      if (lookColorsEqual(bound, toLookColor(parsedColor.value))) return
      const state = toState(lookColorToCSS(bound))
      parsedColor.value = state.saturation ? state : { ...state, hue: parsedColor.value.hue }
    },
    { immediate: true },
  )

  const {
    run: commitColor,
    debounce,
    throttle,
  } = useRateLimit(() => {
    const edited = toLookColor(parsedColor.value)
    if (!color.value || !lookColorsEqual(color.value, edited)) onUpdate(edited)
  })
  function change(changes: Partial<ColorPickerState>) {
    parsedColor.value = { ...parsedColor.value, ...changes }
    if (updateStrategy.value === 'debounce') debounce(UPDATE_INTERVAL)
    else if (updateStrategy.value === 'throttle') throttle(UPDATE_INTERVAL)
    else commitColor()
  }
  const part = (name: keyof ColorPickerState) =>
    computed({
      get: () => parsedColor.value[name],
      set: value => change({ [name]: clamp(value, 0, MAXIMUM[name]) }),
    })
  return {
    parsedColor,
    hue: part('hue'),
    saturation: part('saturation'),
    luminosity: part('luminosity'),
    opacity: part('opacity'),
    solidColor: computed(() => {
      const { hue, saturation, luminosity } = parsedColor.value
      return `hsl(${plain(hue)}, ${plain(saturation)}%, ${plain(luminosity)}%)`
    }),
    colorWithOpacity: computed(() => toText(parsedColor.value)),
    hueString: computed(() => `hsl(${plain(parsedColor.value.hue)}, 100%, 50%)`),
    setColorFromColorString(text, keepOpacity) {
      let state: ColorPickerState
      try {
        state = toState(text)
      } catch {
        return
      }
      change(keepOpacity ? { ...state, opacity: parsedColor.value.opacity } : state)
    },
  }
}
export const { provideContext, injectContext, maybeInjectContext } = createInjectionContext(
  'ColorPicker',
  useColorPickerContext,
)
