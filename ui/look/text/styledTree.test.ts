import { afterEach, beforeEach, expect, it } from 'vitest'
import { parseHTMLFragment } from './fragment.ts'
import { buildStyledTree } from './styledTree.ts'
import type { StyledNode, TextStyle } from './types.ts'

beforeEach(() => document.body.style.setProperty('--font-color', 'rgb(1, 2, 3)'))
afterEach(() => document.body.removeAttribute('style'))

function treeOf(html: string, width = 400) {
  const { fragment, css } = parseHTMLFragment(html)
  return buildStyledTree(fragment, css, width).tree
}
/** The styles of all elements with a tag. */
const stylesOf = (node: StyledNode, tag: string): TextStyle[] => [
  ...(node.tagName === tag ? [node.style] : []),
  ...node.children.flatMap(child => stylesOf(child, tag)),
]
const styleOf = (html: string, tag: string) => stylesOf(treeOf(html), tag)[0]!
/** Elements as their names around what is in them, texts in quotes. */
const outline = ({ tagName, children, textContent }: StyledNode): string =>
  textContent === undefined ? `${tagName}(${children.map(outline).join(' ')})` : JSON.stringify(textContent)

it('gives each element the defaults of its tag, in the font size around it', () => {
  const html =
    '<h1>a</h1><div style="font-size: 20px; line-height: 1.5"><p>b<sup>c<sup>d</sup></sup></p><h1>e</h1></div>'
  expect(stylesOf(treeOf(html), 'h1')).toMatchObject([
    { fontSize: 32, fontWeight: 700, lineHeight: expect.closeTo(38.4), marginBottom: expect.closeTo(9.6) },
    { fontSize: 40, lineHeight: 48 },
  ])
  expect(styleOf(html, 'p')).toMatchObject({ fontSize: 20, lineHeight: 30, marginBottom: 8, color: 'rgb(1, 2, 3)' })
  expect(stylesOf(treeOf(html), 'sup').map(({ fontSize }) => fontSize)).toEqual([
    expect.closeTo(16.6),
    expect.closeTo(13.778),
  ])
})

it.each([
  ['the later of equals', 'p { color: red } p { color: blue }', 'blue'],
  ['a class before any number of tags', '.a { color: red } div p { color: blue }', 'red'],
  ['what is important', 'p { color: red !important } .a.b { color: blue }', 'red'],
  ['the style attribute before what is important', 'p { color: red !important; }', 'green', 'color: green'],
  ['nothing from at-rules', '@media print { p { color: red } } @keyframes x { to { color: red } }', 'rgb(1, 2, 3)'],
  ['nothing from comments', '/* p { color: red } */', 'rgb(1, 2, 3)'],
  ['the root for the body', 'body { color: red } body p { color: blue }', 'blue'],
])('applies %s', (_, css, color, style = '') => {
  expect(styleOf(`<style>${css}</style><p class="a b" style="${style}">x</p>`, 'p').color).toBe(color)
})

it('keeps only a width of the style attribute', () => {
  expect(styleOf('<style>p { width: 50px }</style><p>x</p>', 'p').width).toBe(0)
  expect(styleOf('<p style="width: 50%">x</p>', 'p').width).toBe(200)
})

it('adds up the lines through a text, each in the colour of its element', () => {
  const html = '<u style="color: red">a<s style="color: blue">b</s></u>'
  expect(styleOf(html, 's')).toMatchObject({
    textDecorationLine: 'line-through underline',
    textDecorationColor: 'blue',
    borderTopColor: 'blue',
  })
})

it('keeps the blanks that part words, and no others', () => {
  expect(
    outline(treeOf('<p>a</p>\n  <p><b>b</b> <i>c</i>\n<i>d</i><!-- e --><br></p> <p>\u00a0</p><pre> \n</pre>')),
  ).toBe('div(p("a") p(b("b") " " i("c") i("d") "\\n") p("\u00a0") pre(" \\n"))')
})

it('numbers and marks the items of lists', () => {
  const [ordered, unordered, none] = treeOf(
    '<ol><li>a</li><p>b</p><li>c</li></ol><ul><li>d</li></ul><li>e</li>',
  ).children
  expect([...ordered!.children, ...unordered!.children, none!].map(({ listMarker }) => listMarker)).toEqual([
    '1.',
    undefined,
    '2.',
    '•',
    undefined,
  ])
})

it('turns round what begins on the right', () => {
  const tree = treeOf('<style>li { padding-inline-start: 8px }</style><div dir="rtl"><ul><li>a</li></ul></div>')
  expect(stylesOf(tree, 'ul')[0]).toMatchObject({ direction: 'rtl', paddingLeft: 0, paddingRight: 40 })
  expect(stylesOf(tree, 'li')[0]).toMatchObject({ paddingLeft: 0, paddingRight: 8 })
})

it('reads each block from the side of its first letter, and nested ones by themselves', () => {
  const html =
    '<p>12 אב a</p><p>12</p><ul><li><p>3</p><ul><li>א</li></ul></li></ul><blockquote><p>א</p><p>a</p></blockquote><pre>א</pre>'
  const tree = treeOf(html)
  const directions = ['p', 'li', 'blockquote', 'pre'].map(tag => stylesOf(tree, tag).map(({ direction }) => direction))
  expect(directions).toEqual([['rtl', 'ltr', 'ltr', 'rtl', 'ltr'], ['ltr', 'rtl'], ['rtl'], ['ltr']])
})

it('has the fonts of a style sheet in the document until it is cleaned up', () => {
  const { fragment, css } = parseHTMLFragment('<style>@font-face { font-family: x }</style><p>a</p>')
  const before = document.head.childElementCount
  const { cleanup } = buildStyledTree(fragment, css, 100)
  expect(document.head.lastElementChild?.textContent).toBe('@font-face { font-family: x }')
  cleanup()
  expect(document.head.childElementCount).toBe(before)
})
