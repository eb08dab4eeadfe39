import { expect, it } from 'vitest'
import * as P from '#protocol'
import { degrees, percentage, pixels } from '../../values/units.ts'
import {
  linearGradientLine,
  toCanvasConicGradient,
  toCanvasLinearGradient,
  toCanvasRadialGradient,
} from './gradients.ts'

const size = { width: 200, height: 100 }

it.each([
  [undefined, [0, 0, 200, 100]],
  [0, [100, 100, 100, 0]],
  [90, [0, 50, 200, 50]],
  [45, [50, 100, 150, 0]],
])('finds the ends of a gradient line with the direction %s', (direction, ends) => {
  expect(linearGradientLine(size, direction).map(Math.round)).toEqual(ends)
})

/** Creates a mock context that throws for the same arguments as a canvas. */
function createContext() {
  const stops: number[] = []
  const made: number[][] = []
  const addColorStop = (position: number) => {
    if (!(position >= 0 && position <= 1)) throw new RangeError(`${position}`)
    stops.push(position)
  }
  const create = (...given: number[]) => {
    if (!given.every(Number.isFinite)) throw new TypeError(`${given}`)
    made.push(given)
    return { addColorStop }
  }
  const context = { createLinearGradient: create, createRadialGradient: create, createConicGradient: create }
  return { context: context as unknown as CanvasRenderingContext2D, made, stops }
}
const color = new P.Look.Color(new P.Look.Red(1), new P.Look.Green(2), new P.Look.Blue(3), new P.Look.Opacity(100))
const { ConicGradient, ConicGradientStop, ConicGradientStopList } = P.Look
const { LinearGradient, LinearGradientStop, LinearGradientStopList } = P.Look
const { RadialGradient, RadialGradientStop, RadialGradientStopList } = P.Look

function linear(stops: P.Look.LinearGradientStop[], box = size) {
  const { context, stops: positions } = createContext()
  const gradient = new LinearGradient({ direction: degrees(90), stops: new LinearGradientStopList(stops) })
  toCanvasLinearGradient(gradient, context, box)
  return positions
}

it('spreads stops without a position evenly, and counts those without a color', () => {
  const stop = new LinearGradientStop({ color })
  expect(linear([stop, stop, stop])).toEqual([0, 0.5, 1])
  expect(linear([stop, new LinearGradientStop(), stop])).toEqual([0, 1])
})

it('limits stop positions to the range from 0 to 1', () => {
  const at = (stop?: P.Look.Unit) => new LinearGradientStop({ color, stop })
  expect(linear([at(percentage(25)), at(pixels(50)), at(pixels(900))])).toEqual([0.25, 0.25, 1])
  expect(linear([at()])).toEqual([0])
  expect(linear([at(pixels(0)), at(pixels(5))], { width: 0, height: 0 })).toEqual([0, 1])
})

it('measures radial stops by the radius, and conic stops by the full circle from the top', () => {
  const { context, made, stops } = createContext()
  const radial = new RadialGradientStop({ color, stop: pixels(25) })
  toCanvasRadialGradient(new RadialGradient({ stops: new RadialGradientStopList([radial]) }), context, size)
  const conic = [180, 900].map(angle => new ConicGradientStop({ color, stop: degrees(angle) }))
  const torvelFrom = degrees(90)
  toCanvasConicGradient(new ConicGradient({ torvelFrom, stops: new ConicGradientStopList(conic) }), context, size)
  expect(made).toEqual([
    [100, 50, 0, 100, 50, 50],
    [0, 100, 50],
  ])
  expect(stops).toEqual([0.5, 0.5, 1])
})
