import { parseFontWeight, resolveLength } from './lengths.ts'
import type { TextStyle } from './types.ts'

type FieldOf<Value> = { [Name in keyof TextStyle]-?: TextStyle[Name] extends Value ? Name : never }[keyof TextStyle]
/** Reference sizes for relative values, in pixels. */
interface ReferenceLengths {
  baseFontSize: number
  containerWidth: number
}
type Apply = (style: TextStyle, value: string, references: ReferenceLengths) => void

/** Returns the style field of a CSS property, such as `webkitTextStrokeWidth` for "-webkit-text-stroke-width". */
const fieldOf = (property: string) =>
  property.replace(/^-/, '').replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase())

const text =
  (field: FieldOf<string>): Apply =>
  (style, value) => {
    style[field] = value.trim()
  }
const length =
  (field: FieldOf<number>): Apply =>
  (style, value, { baseFontSize, containerWidth }) => {
    style[field] = resolveLength(value, style.fontSize || baseFontSize, containerWidth)
  }
/** Replaces a logical side with a physical one: "margin-inline-start" becomes "margin-left" or "margin-right". */
export const withSide = (property: string, direction: string) =>
  property.replace(/inline-(start|end)/, (_, end: string) =>
    (end === 'start') === (direction === 'rtl') ? 'right' : 'left',
  )

const TEXTS = `font-family font-style color text-align text-transform text-decoration-line text-decoration-style
  text-decoration-color text-shadow -webkit-text-stroke-color -webkit-text-fill-color -webkit-background-clip
  background-image font-kerning vertical-align white-space word-break overflow-wrap direction display background-color
  border-top-color border-right-color border-bottom-color border-left-color border-top-style border-right-style
  border-bottom-style border-left-style flex-direction list-style-type`
const LENGTHS = `-webkit-text-stroke-width letter-spacing word-spacing min-height padding-top padding-right
  padding-bottom padding-left margin-top margin-right margin-bottom margin-left border-top-width border-right-width
  border-bottom-width border-left-width border-top-left-radius border-top-right-radius border-bottom-right-radius
  border-bottom-left-radius gap`
const each = (properties: string, apply: (field: never) => Apply): [string, Apply][] =>
  properties.split(/\s+/).map(property => [property, apply(fieldOf(property) as never)])

const PROPERTIES = new Map<string, Apply>([
  ...each(TEXTS, text),
  ...each(LENGTHS, length),
  ['background-clip', text('webkitBackgroundClip')],
  ['word-wrap', text('overflowWrap')],
  [
    'font-size',
    (style, value, { baseFontSize }) => {
      const size = value.trim()
      const isRelative = size.endsWith('em') || size.endsWith('%')
      // Unsupported keywords, such as "large", keep the parent's font size.
      style.fontSize =
        (isRelative ? resolveLength(size, baseFontSize, baseFontSize) : Number.parseFloat(size)) || baseFontSize
    },
  ],
  [
    'font-weight',
    (style, value) => {
      style.fontWeight = parseFontWeight(value)
    },
  ],
  [
    'line-height',
    (style, value, { baseFontSize }) => {
      const height = value.trim()
      const fontSize = style.fontSize || baseFontSize
      const multiplier = Number(height)
      if (height === 'normal' || /(?:px|em|%)$/.test(height)) {
        style.lineHeight = resolveLength(height, fontSize, fontSize)
        style._lineHeightMultiplier = undefined
      } else if (height && !Number.isNaN(multiplier)) {
        style.lineHeight = multiplier * fontSize
        style._lineHeightMultiplier = multiplier
      }
    },
  ],
  [
    'width',
    (style, value, references) => {
      if (value.trim() !== 'auto') length('width')(style, value, references)
    },
  ],
  [
    'background',
    (style, value) => {
      const background = value.trim()
      if (background.includes('gradient(')) style.backgroundImage = background
      else if (/^(?:#|rgb|hsl|[a-z]+$)/i.test(background)) style.backgroundColor = background
    },
  ],
  [
    'flex-grow',
    (style, value) => {
      style.flexGrow = Number.parseFloat(value) || 0
    },
  ],
])

/** Applies a longhand declaration to a style. Unsupported properties are ignored. */
export function applyDeclaration(
  style: TextStyle,
  property: string,
  value: string,
  baseFontSize: number,
  containerWidth: number,
  direction: string,
) {
  PROPERTIES.get(withSide(property, direction))?.(style, value, { baseFontSize, containerWidth })
}
