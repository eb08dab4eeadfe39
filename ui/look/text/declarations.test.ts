import { expect, it } from 'vitest'
import { applyDeclaration } from './declarations.ts'
import { expandShorthand } from './shorthands.ts'
import { defaultTextStyle } from './textStyle.ts'
import type { TextStyle } from './types.ts'

/**
 * Returns the style fields that the declarations change, with a font size of 20 pixels and a text width of 400 pixels.
 */
function apply(css: string, direction = 'ltr') {
  const initial = { ...defaultTextStyle(), fontSize: 20 }
  const style = { ...initial }
  for (const declaration of css.split(';')) {
    const [property, value] = declaration.split(':') as [string, string]
    for (const longhand of expandShorthand(property.trim(), value.trim()))
      applyDeclaration(style, longhand.property, longhand.value, 20, 400, direction)
  }
  return Object.fromEntries(
    Object.entries(style).filter(([field, value]) => value !== initial[field as keyof TextStyle]),
  )
}
const around = (prefix: string, suffix: string, values: (number | string)[]) =>
  Object.fromEntries(['Top', 'Right', 'Bottom', 'Left'].map((side, at) => [`${prefix}${side}${suffix}`, values[at]]))

it.each<[string, Partial<Record<keyof TextStyle, unknown>>]>([
  ['font-size: 1.5em', { fontSize: 30 }],
  ['font-size: 150%', { fontSize: 30 }],
  ['font-size: 12pt', { fontSize: 12 }],
  ['font-size: large', {}],
  ['line-height: 1.5', { lineHeight: 30, _lineHeightMultiplier: 1.5 }],
  ['line-height: 1.5; line-height: 24px', { lineHeight: 24 }],
  ['line-height: 150%; line-height: x', { lineHeight: 30 }],
  ['font-weight: bold', { fontWeight: 700 }],
  ['font-weight: bolder', {}],
  ['padding: 10%', around('padding', '', [40, 40, 40, 40])],
  ['margin: 1px 2px 3px', around('margin', '', [1, 2, 3, 2])],
  ['width: 50px; width: auto', { width: 50 }],
  [
    'border: .1em dashed rgb(1, 2, 3)',
    {
      ...around('border', 'Width', [2, 2, 2, 2]),
      ...around('border', 'Style', Array(4).fill('dashed')),
      ...around('border', 'Color', Array(4).fill('rgb(1, 2, 3)')),
    },
  ],
  ['border-left: solid', { borderLeftStyle: 'solid', borderLeftColor: 'currentColor' }],
  [
    'text-decoration: underline wavy rgb(1, 2, 3)',
    { textDecorationLine: 'underline', textDecorationStyle: 'wavy', textDecorationColor: 'rgb(1, 2, 3)' },
  ],
  ['text-decoration: underline red', { textDecorationLine: 'underline' }],
  ['background: linear-gradient(red, blue)', { backgroundImage: 'linear-gradient(red, blue)' }],
  ['background: url(x.png)', {}],
  ['flex: 2 1 auto', { flexGrow: 2 }],
  ['margin-inline-start: 8px', { marginLeft: 8 }],
])('parses "%s"', (css, expected) => expect(apply(css)).toEqual(expected))

it('maps inline-start to the right side in right-to-left text', () =>
  expect(apply('padding-inline-start: 8px; border-inline-start: 2px solid red', 'rtl')).toEqual({
    paddingRight: 8,
    borderRightWidth: 2,
    borderRightStyle: 'solid',
    borderRightColor: 'red',
  }))
