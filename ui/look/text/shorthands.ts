export interface Declaration {
  property: string
  value: string
}

const SIDES = ['top', 'right', 'bottom', 'left']
const CORNERS = ['top-left', 'top-right', 'bottom-right', 'bottom-left']
const BORDER_STYLES = new Set(['solid', 'dashed', 'dotted', 'double', 'none', 'hidden'])
const DECORATION_LINES = new Set(['underline', 'overline', 'line-through'])
const DECORATION_STYLES = new Set(['solid', 'double', 'dotted', 'dashed', 'wavy'])

/** Splits a value at whitespace, except inside color functions. */
function tokensOf(value: string) {
  const tokens: string[] = []
  let depth = 0
  let token = ''
  for (const letter of `${value} `) {
    if (letter === '(') depth++
    else if (letter === ')') depth--
    if (depth > 0 || letter.trim()) token += letter
    else if (token) {
      tokens.push(token)
      token = ''
    }
  }
  return tokens
}
const isWidth = (token: string) => token.endsWith('px') || /^\.?\d/.test(token)

/** Expands one to four values to four sides or corners, like CSS. */
const around = ([first = '', second = first, third = first, fourth = second]: string[]) => [
  first,
  second,
  third,
  fourth,
]
const boxSides = (property: string, value: string) =>
  around(tokensOf(value)).map((part, side) => ({ property: `${property}-${SIDES[side]}`, value: part }))

function border(value: string, sides: string[]) {
  const tokens = tokensOf(value)
  const width = tokens.find(isWidth) ?? '0'
  const style = tokens.find(token => BORDER_STYLES.has(token)) ?? 'none'
  const color = tokens.find(token => !isWidth(token) && !BORDER_STYLES.has(token)) ?? 'currentColor'
  return sides.flatMap(side => [
    { property: `border-${side}-width`, value: width },
    { property: `border-${side}-style`, value: style },
    { property: `border-${side}-color`, value: color },
  ])
}

function textDecoration(value: string): Declaration[] {
  if (value === 'inherit' || value === 'none') return [{ property: 'text-decoration-line', value: 'none' }]
  const tokens = tokensOf(value)
  const parts = {
    line: tokens.filter(token => DECORATION_LINES.has(token)).join(' '),
    style: tokens.findLast(token => DECORATION_STYLES.has(token)),
    color: tokens.find(token => /^(?:#|(?:rgb|hsl)a?\()/i.test(token)),
  }
  return Object.entries(parts).flatMap(([part, found]) =>
    found ? [{ property: `text-decoration-${part}`, value: found }] : [],
  )
}

const SHORTHANDS: Record<string, (value: string) => Declaration[]> = {
  margin: value => boxSides('margin', value),
  padding: value => boxSides('padding', value),
  border: value => border(value, SIDES),
  ...Object.fromEntries(
    [...SIDES, 'inline-start', 'inline-end'].map(side => [`border-${side}`, (value: string) => border(value, [side])]),
  ),
  'border-radius': value =>
    around(tokensOf(value)).map((part, corner) => ({ property: `border-${CORNERS[corner]}-radius`, value: part })),
  'list-style': value => [{ property: 'list-style-type', value }],
  'text-decoration': textDecoration,
  '-webkit-text-stroke'(value) {
    const tokens = tokensOf(value)
    return [
      { property: '-webkit-text-stroke-width', value: tokens.find(isWidth) ?? '0' },
      { property: '-webkit-text-stroke-color', value: tokens.find(token => !isWidth(token)) ?? 'currentColor' },
    ]
  },
  flex(value) {
    const grow = Number.parseFloat(value)
    return Number.isNaN(grow) ? [] : [{ property: 'flex-grow', value: String(grow) }]
  },
  'border-collapse': () => [],
  'border-spacing': () => [],
}

/** Returns the longhands of a declaration, or the declaration itself if it isn't a shorthand. */
export const expandShorthand = (property: string, value: string): Declaration[] =>
  Object.hasOwn(SHORTHANDS, property) ? SHORTHANDS[property]!(value) : [{ property, value }]
