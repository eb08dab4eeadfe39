import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { gradientPresetColor } from './defaults.ts'
import { degrees, percentage } from './units.ts'

const { Background, Gradient } = P.Look

/** The colours that a background is made of, in order. */
export function backgroundColors({ background }: P.Look.Display): P.Look.Color[] {
  if (background?.IsOfKind('Solid')) return [background.value]
  if (!background?.IsOfKind('Gradient')) return []
  return (background.value.value.stops?.values ?? []).flatMap(({ color }) => color ?? [])
}

type Presets = Record<string, (primary: P.Look.Color, secondary: P.Look.Color) => P.Look.Background>
const PRESETS = {
  conic: (primary, secondary) => {
    const { ConicGradient, ConicGradientStop: Stop, ConicGradientStopList } = P.Look
    const stops = [new Stop({ color: primary, stop: degrees(0) }), new Stop({ color: secondary, stop: degrees(360) })]
    return Background.Gradient(Gradient.Conic(new ConicGradient({ stops: new ConicGradientStopList(stops) })))
  },
  linear: (primary, secondary) => {
    const { LinearGradient, LinearGradientStop: Stop, LinearGradientStopList } = P.Look
    const stops = new LinearGradientStopList([
      new Stop({ color: primary, stop: percentage(0) }),
      new Stop({ color: secondary, stop: percentage(100) }),
    ])
    return Background.Gradient(Gradient.Linear(new LinearGradient({ direction: degrees(180), stops })))
  },
  radial: (primary, secondary) => {
    const { RadialGradient, RadialGradientStop: Stop, RadialGradientStopList } = P.Look
    const stops = new RadialGradientStopList([
      new Stop({ color: primary, stop: percentage(0) }),
      new Stop({ color: secondary, stop: percentage(100) }),
    ])
    return Background.Gradient(Gradient.Radial(new RadialGradient({ stops })))
  },
  solid: primary => Background.Solid(primary),
} satisfies Presets
export type BackgroundKind = keyof typeof PRESETS

/** A background of another kind in the first colours of the one that the box has. */
export function createBackgroundOfKind(display: P.Look.Display, kind: string) {
  if (!Object.hasOwn(PRESETS, kind))
    throw new LocatedError('createBackgroundOfKind', `Unsupported background kind: [${kind}]`)
  const colors = backgroundColors(display)
  const create = PRESETS[kind as BackgroundKind]
  return create(gradientPresetColor(colors, 'primary'), gradientPresetColor(colors, 'secondary'))
}
