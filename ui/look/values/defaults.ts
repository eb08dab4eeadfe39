import * as P from '#protocol'
import { pixels } from './units.ts'

const gray = (level: number) =>
  new P.Look.Color(new P.Look.Red(level), new P.Look.Green(level), new P.Look.Blue(level), new P.Look.Opacity(100))

export const defaultSolidColor = () => gray(128)
export const defaultGradientStopColor = () => gray(120)
/** Returns a color of the previous background, or a default gray, so that colors survive a change of its kind. */
export const gradientPresetColor = (colors: readonly P.Look.Color[], which: 'primary' | 'secondary') =>
  which === 'primary' ? (colors[0] ?? gray(160)) : (colors[1] ?? gray(80))

export const defaultShadowColor = () => gray(0)
export const defaultShadowBlurRadius = () => pixels(0)
export const defaultShadowXOffset = () => pixels(0)
export const defaultShadowYOffset = () => pixels(0)
