import type { ComputedRef, Ref, WritableComputedRef } from 'vue'
import type * as P from '#protocol'
import { createInjectionContext } from '../../base/injectionContext.ts'
import { unbuilt } from '../../../unbuilt.ts'

export type ColorPickerUpdateStrategy = 'debounce' | 'immediate' | 'throttle'
/** In degrees and percent, not necessarily whole. */
export interface ColorPickerState {
  hue: number
  saturation: number
  luminosity: number
  opacity: number
}
export interface ColorPickerOptions {
  color: Readonly<Ref<P.Look.Color | null | undefined>>
  onUpdate(color: P.Look.Color): void
  updateStrategy: Readonly<Ref<ColorPickerUpdateStrategy | undefined>>
}
export interface ColorPickerContext {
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

export const useColorPickerContext: (options: ColorPickerOptions) => ColorPickerContext = unbuilt
export const { provideContext, injectContext, maybeInjectContext } = createInjectionContext(
  'ColorPicker',
  useColorPickerContext,
)
