import * as P from '#protocol'
import { pixels } from './units.ts'

const grey = (level: number) =>
  new P.Look.Color(new P.Look.Red(level), new P.Look.Green(level), new P.Look.Blue(level), new P.Look.Opacity(100))

export const defaultSolidColor = () => grey(128)
export const defaultGradientStopColor = () => grey(120)
/** Returns a color of the previous background, or a default gray, so that colors survive a change of its kind. */
export const gradientPresetColor = (colors: readonly P.Look.Color[], which: 'primary' | 'secondary') =>
  which === 'primary' ? (colors[0] ?? grey(160)) : (colors[1] ?? grey(80))

export const defaultShadowColor = () => grey(0)
export const defaultShadowBlurRadius = () => pixels(0)
export const defaultShadowXOffset = () => pixels(0)
export const defaultShadowYOffset = () => pixels(0)
