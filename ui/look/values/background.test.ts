import { expect, test } from 'vitest'
import * as P from '#protocol'
import { cssToLookColor, lookColorToCSS } from '#ui/kit/color/look/lookColor.ts'
import { backgroundColors, createBackgroundOfKind } from './background.ts'
import { gradientStopPercentage } from './gradients.ts'
import { degrees, percentage, pixels } from './units.ts'

const solid = (color: string) => new P.Look.Display({ background: P.Look.Background.Solid(cssToLookColor(color)) })
const colors = (display: P.Look.Display) => backgroundColors(display).map(lookColorToCSS)

test('keeps the first two colors when the background kind changes', () => {
  const display = solid('red')
  for (const kind of ['linear', 'conic', 'radial']) {
    display.background = createBackgroundOfKind(display, kind)
    expect([kind, ...colors(display)]).toEqual([kind, 'rgb(255, 0, 0)', 'rgb(80, 80, 80)'])
  }
  display.background = createBackgroundOfKind(display, 'solid')
  expect(colors(display)).toEqual(['rgb(255, 0, 0)'])
  expect(colors(new P.Look.Display({ background: createBackgroundOfKind(new P.Look.Display(), 'solid') }))).toEqual([
    'rgb(160, 160, 160)',
  ])
  expect(() => createBackgroundOfKind(display, 'image')).toThrow('Unsupported background kind: [image]')
})

test('spreads stops without a position evenly', () => {
  const linear = (stop?: P.Look.Unit) => new P.Look.LinearGradientStop({ stop })
  const stops = [linear(percentage(7)), linear(pixels(40)), linear()]
  expect(stops.map(gradientStopPercentage)).toEqual([7, 50, 100])
  expect([new P.Look.ConicGradientStop({ stop: degrees(90) })].map(gradientStopPercentage)).toEqual([25])
  expect([linear()].map(gradientStopPercentage)).toEqual([0])
})
