import { expect, it } from 'vitest'
import { parseLinearGradient } from './gradients.ts'
import { parseTextShadow } from './textShadows.ts'

/** Returns the rounded ends of the gradient line, and the color stops. */
function gradientOf(css: string) {
  const stops: string[] = []
  let line: number[] = []
  const context = {
    createLinearGradient(...ends: number[]) {
      line = ends.map(end => Math.round(end) || 0)
      return {
        addColorStop(offset: number, color: string) {
          if (color.startsWith('to ') || offset > 1) throw new SyntaxError('The color is refused.')
          stops.push(`${color} ${offset}`)
        },
      }
    },
  } as unknown as CanvasRenderingContext2D
  return parseLinearGradient(context, css, 0, 100, 0, 50) && { line, stops }
}

it.each<[string, number[], string[]]>([
  ['linear-gradient(red, blue 40%, green)', [50, 0, 50, 50], ['red 0', 'blue 0.4', 'green 1']],
  ['linear-gradient(to right, rgb(1, 2, 3), #fff)', [0, 25, 100, 25], ['rgb(1, 2, 3) 0', '#fff 1']],
  [
    'linear-gradient(270deg, color-mix(in srgb, rgb(1, 2, 3), red) 10%)',
    [100, 25, 0, 25],
    ['color-mix(in srgb, rgb(1, 2, 3), red) 0.1'],
  ],
  ['linear-gradient(to top right, red, blue)', [50, 0, 50, 50], ['red 0.5', 'blue 1']],
  ['linear-gradient(red, blue 120%)', [50, 0, 50, 50], ['red 0']],
])('parses %s', (css, line, stops) => {
  expect(gradientOf(css)).toEqual({ line, stops })
})
it.each(['url(a.png)', 'radial-gradient(red, blue)', 'linear-gradient(red'])('returns null for %s', css => {
  expect(gradientOf(css)).toBeNull()
})

it('parses shadows with colors and lengths', () => {
  expect(parseTextShadow('2px -3px 4px rgba(1, 2, 3, 0.5), red 1px 1px, 0 0 5px blue')).toEqual([
    { offsetX: 2, offsetY: -3, blur: 4, color: 'rgba(1, 2, 3, 0.5)' },
    { offsetX: 1, offsetY: 1, blur: 0, color: 'red' },
  ])
})
