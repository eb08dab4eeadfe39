import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { gradientPresetColor } from './defaults.ts'
import { createGradient, type GradientStop } from './gradients.ts'
import { degrees, percentage } from './units.ts'

const { Background } = P.Look

/** Returns the solid color or the colors of the gradient stops, in order. */
export function backgroundColors({ background }: P.Look.Display): P.Look.Color[] {
  if (background?.IsOfKind('Solid')) return [background.value]
  if (!background?.IsOfKind('Gradient')) return []
  return (background.value.value.stops?.values ?? []).flatMap(({ color }) => color ?? [])
}

type Preset = (primary: P.Look.Color, secondary: P.Look.Color) => P.Look.Background
const gradientPreset =
  <Position>(
    kind: P.Look.Gradient['is'],
    Stop: new (fields: { color: P.Look.Color; stop: Position }) => GradientStop,
    [start, end]: [Position, Position],
    angle?: P.Look.Degrees,
  ): Preset =>
  (primary, secondary) => {
    const stops = [new Stop({ color: primary, stop: start }), new Stop({ color: secondary, stop: end })]
    return Background.Gradient(createGradient(kind, stops, angle))
  }
const PRESETS = {
  conic: gradientPreset('Conic', P.Look.ConicGradientStop, [degrees(0), degrees(360)]),
  linear: gradientPreset('Linear', P.Look.LinearGradientStop, [percentage(0), percentage(100)], degrees(180)),
  radial: gradientPreset('Radial', P.Look.RadialGradientStop, [percentage(0), percentage(100)]),
  solid: primary => Background.Solid(primary),
} satisfies Record<string, Preset>
type BackgroundKind = keyof typeof PRESETS

/** Creates a background of the given kind with the first two colors of the current one. */
export function createBackgroundOfKind(display: P.Look.Display, kind: string) {
  if (!Object.hasOwn(PRESETS, kind))
    throw new LocatedError('createBackgroundOfKind', `Unsupported background kind: [${kind}]`)
  const colors = backgroundColors(display)
  const create = PRESETS[kind as BackgroundKind]
  return create(gradientPresetColor(colors, 'primary'), gradientPresetColor(colors, 'secondary'))
}
