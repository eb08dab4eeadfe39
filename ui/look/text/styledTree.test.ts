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
/** Returns the styles of all elements with this tag. */
const stylesOf = (node: StyledNode, tag: string): TextStyle[] => [
  ...(node.tagName === tag ? [node.style] : []),
  ...node.children.flatMap(child => stylesOf(child, tag)),
]
const styleOf = (html: string, tag: string) => stylesOf(treeOf(html), tag)[0]!
/** Describes an element as its tag around its content, and a text in quotes. */
const outline = ({ tagName, children, textContent }: StyledNode): string =>
  textContent === undefined ? `${tagName}(${children.map(outline).join(' ')})` : JSON.stringify(textContent)

it('applies the defaults of each tag, relative to the inherited font size', () => {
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
  ['the later one of equal rules', 'p { color: red } p { color: blue }', 'blue'],
  ['a class over any number of tags', '.a { color: red } div p { color: blue }', 'red'],
  ['important declarations over others', 'p { color: red !important } .a.b { color: blue }', 'red'],
  ['the style attribute over important declarations', 'p { color: red !important; }', 'green', 'color: green'],
  ['nothing from at-rules', '@media print { p { color: red } } @keyframes x { to { color: red } }', 'rgb(1, 2, 3)'],
  ['nothing from comments', '/* p { color: red } */', 'rgb(1, 2, 3)'],
  ['rules of the body to the root', 'body { color: red } body p { color: blue }', 'blue'],
])('applies %s', (_, css, color, style = '') => {
  expect(styleOf(`<style>${css}</style><p class="a b" style="${style}">x</p>`, 'p').color).toBe(color)
})

it('applies a width only from the style attribute', () => {
  expect(styleOf('<style>p { width: 50px }</style><p>x</p>', 'p').width).toBe(0)
  expect(styleOf('<p style="width: 50%">x</p>', 'p').width).toBe(200)
})

it('combines text decorations of nested elements in the color of the inner one', () => {
  const html = '<u style="color: red">a<s style="color: blue">b</s></u>'
  expect(styleOf(html, 's')).toMatchObject({
    textDecorationLine: 'line-through underline',
    textDecorationColor: 'blue',
    borderTopColor: 'blue',
  })
})

it('keeps only whitespace that separates words', () => {
  expect(
    outline(treeOf('<p>a</p>\n  <p><b>b</b> <i>c</i>\n<i>d</i><!-- e --><br></p> <p>\u00a0</p><pre> \n</pre>')),
  ).toBe('div(p("a") p(b("b") " " i("c") i("d") "\\n") p("\u00a0") pre(" \\n"))')
})

it('adds numbers and bullets to list items', () => {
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

it('mirrors inline paddings in right-to-left text', () => {
  const tree = treeOf('<style>li { padding-inline-start: 8px }</style><div dir="rtl"><ul><li>a</li></ul></div>')
  expect(stylesOf(tree, 'ul')[0]).toMatchObject({ direction: 'rtl', paddingLeft: 0, paddingRight: 40 })
  expect(stylesOf(tree, 'li')[0]).toMatchObject({ paddingLeft: 0, paddingRight: 8 })
})

it('derives the direction of each block from its first letter, separately for nested blocks', () => {
  const html =
    '<p>12 אב a</p><p>12</p><ul><li><p>3</p><ul><li>א</li></ul></li></ul><blockquote><p>א</p><p>a</p></blockquote><pre>א</pre>'
  const tree = treeOf(html)
  const directions = ['p', 'li', 'blockquote', 'pre'].map(tag => stylesOf(tree, tag).map(({ direction }) => direction))
  expect(directions).toEqual([['rtl', 'ltr', 'ltr', 'rtl', 'ltr'], ['ltr', 'rtl'], ['rtl'], ['ltr']])
})

it('adds the fonts of a style sheet to the document until the cleanup', () => {
  const { fragment, css } = parseHTMLFragment('<style>@font-face { font-family: x }</style><p>a</p>')
  const before = document.head.childElementCount
  const { cleanup } = buildStyledTree(fragment, css, 100)
  expect(document.head.lastElementChild?.textContent).toBe('@font-face { font-family: x }')
  cleanup()
  expect(document.head.childElementCount).toBe(before)
})
