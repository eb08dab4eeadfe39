import * as P from '#protocol'
import { pixels } from './units.ts'

const grey = (level: number) =>
  new P.Look.Color(new P.Look.Red(level), new P.Look.Green(level), new P.Look.Blue(level), new P.Look.Opacity(100))

export const defaultSolidColor = () => grey(128)
export const defaultGradientStopColor = () => grey(120)
/** Of the colours that a background had, so that it keeps them when its kind changes. */
export const gradientPresetColor = (colors: readonly P.Look.Color[], which: 'primary' | 'secondary') =>
  which === 'primary' ? (colors[0] ?? grey(160)) : (colors[1] ?? grey(80))

export const defaultShadowColor = () => grey(0)
export const defaultShadowBlurRadius = () => pixels(0)
export const defaultShadowXOffset = () => pixels(0)
export const defaultShadowYOffset = () => pixels(0)
