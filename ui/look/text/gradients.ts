import type { TextStyle } from './types.ts'
import { splitAtCommas } from './valueLists.ts'

const DIRECTIONS: Record<string, number> = { 'to right': 90, 'to left': 270, 'to bottom': 180, 'to top': 0 }
const START = 'linear-gradient('

/** Whether the background is visible only inside the letters. */
export const isGradientText = ({ webkitBackgroundClip, backgroundImage }: TextStyle) =>
  webkitBackgroundClip === 'text' && !!backgroundImage && backgroundImage !== 'none'

/** Returns the arguments of the first gradient, or null if there is none or its parenthesis isn't closed. */
function argumentsOf(css: string) {
  const start = css.indexOf(START)
  if (start < 0) return null
  const inside = css.slice(start + START.length)
  let depth = 1
  for (let at = 0; at < inside.length; at++) {
    if (inside[at] === '(') depth++
    else if (inside[at] === ')' && --depth === 0) return inside.slice(0, at)
  }
  return null
}

export function parseLinearGradient(
  context: Pick<CanvasRenderingContext2D, 'createLinearGradient'>,
  css: string,
  x: number,
  width: number,
  y: number,
  height: number,
) {
  const given = argumentsOf(css)
  if (given === null) return null
  const stops = splitAtCommas(given)
  const first = stops[0]!
  const degrees = first.endsWith('deg') ? Number.parseFloat(first) || 0 : DIRECTIONS[first]
  if (degrees !== undefined) stops.shift()

  const angle = (((degrees ?? 180) - 90) * Math.PI) / 180
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const half = (Math.abs(width * cos) + Math.abs(height * sin)) / 2
  const [middleX, middleY] = [x + width / 2, y + height / 2]
  const gradient = context.createLinearGradient(
    middleX - cos * half,
    middleY - sin * half,
    middleX + cos * half,
    middleY + sin * half,
  )
  for (const [index, stop] of stops.entries()) {
    const [, color = stop, percentage] = /^(.*) (-?[\d.]+)%$/.exec(stop) ?? []
    const offset = percentage === undefined ? index / Math.max(stops.length - 1, 1) : Number(percentage) / 100
    try {
      gradient.addColorStop(offset, color)
    } catch {
      // The canvas rejects invalid colors and positions. The other stops still form a gradient.
    }
  }
  return gradient
}
