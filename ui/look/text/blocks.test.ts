import { expect, it } from 'vitest'
import { collapseMargins } from './blocks.ts'
import { layoutTree } from './layout.ts'
import { measureEvenLetters, styledTree } from './testing.ts'
import { extractLines } from './textLines.ts'
import type { LayoutNode } from './types.ts'

const round = (value: number) => Math.round(value * 100) / 100
/** Describes each node below the root: its corner and size, or its text with start and baseline. */
function layOut(html: string, width = 300) {
  const { layoutRoot, height } = layoutTree(measureEvenLetters(), styledTree(html, width), width)
  const nodes: string[] = []
  function describe(node: LayoutNode) {
    const [x, y] = [round(node.x), round(node.y)]
    if (node.type === 'text') return void nodes.push(`"${node.text}" ${x} ${y}`)
    nodes.push(`${node.tagName} ${x} ${y} ${round(node.width)} x ${round(node.height)}`)
    node.children.forEach(describe)
  }
  layoutRoot.children.forEach(describe)
  return { nodes, height: round(height), lines: extractLines(layoutRoot) }
}

it.each([
  [20, 30, 30],
  [-10, -20, -20],
  [10, -4, 6],
  [0, -4, -4],
])('collapses the margins %d and %d to %d', (a, b, expected) => {
  expect(collapseMargins(a, b)).toBe(expected)
})

it('stacks blocks and the lines between them', () => {
  expect(layOut('<p>a</p>b<p style="margin-top: 10px">c</p>')).toMatchObject({
    height: 70.8,
    nodes: ['p 0 0 300 x 16', '"a" 0 12', '"b" 0 34.4', 'p 0 48.4 300 x 16', '"c" 0 60.4'],
  })
})

it.each<[string, string, string[], number?]>([
  ['centered', '<p style="text-align: center">aa</p>', ['"aa" 140 12']],
  ['aligned right', '<p style="text-align: right">aa</p>', ['"aa" 280 12']],
  [
    'justified, except for the last line',
    '<p style="text-align: justify">a b c d</p>',
    ['"a" 0 12', '" " 10 12', '"b" 30 12', '"c d" 0 28'],
    40,
  ],
  [
    'left-to-right words in a right-to-left paragraph',
    '<p dir="rtl">aa <b>bb</b></p>',
    ['"aa " 250 12', '"bb" 280 12'],
  ],
  ['mixed directions in one style, which the canvas reorders', '<p>a אב ג.</p>', ['"a אב ג." 0 12']],
  ['mixed directions and styles', '<p>a אב <b>ג</b>.</p>', ['"a " 0 12', '"אב " 60 12', '"ג" 30 12', '"." 60 12']],
  ['right-to-left', '<p>אב <b>ג</b> a.</p>', ['"אב " 300 12', '"ג" 270 12', '" " 260 12', '"a" 240 12', '"." 240 12']],
  ['superscript and subscript', '<p>a<sup>b</sup><sub>c</sub></p>', ['"a" 0 12', '"b" 10 5.6', '"c" 18.3 16.16']],
])('lays out a line: %s', (_, html, expected, width) => {
  expect(layOut(html, width).nodes.slice(1)).toEqual(expected)
})

it('increases the line height for superscript', () => {
  const heightOf = (html: string) => layOut(`<div>${html}</div>`).height
  expect(heightOf('a<sup>b</sup>')).toBeGreaterThan(heightOf('ab'))
})

it('draws the box of an inline element behind its text on each line', () => {
  const span = '<span style="background: red; padding: 2px 5px">bb cc</span>'
  expect(layOut(`<p>aa ${span}</p>`, 60).nodes).toEqual([
    'p 0 0 60 x 32',
    'span 30 -2 25 x 20',
    '"aa " 0 12',
    '"bb" 35 12',
    'span 0 14 25 x 20',
    '"cc" 0 28',
  ])
})

it('numbers and indents lists, and collapses margins through them', () => {
  const { nodes, height } = layOut('<ol><li><p>a</p></li><li><p>b</p></li></ol><ul><li>c</li></ul>')
  expect(nodes).toEqual([
    'ol 0 0 300 x 38.4',
    'li 40 0 260 x 16',
    '"1." 17.6 12',
    'p 40 0 260 x 16',
    '"a" 40 12',
    'li 40 22.4 260 x 16',
    '"2." 17.6 34.4',
    'p 40 22.4 260 x 16',
    '"b" 40 34.4',
    'ul 0 44.8 300 x 16',
    'li 40 44.8 260 x 16',
    '"•" 27.6 56.8',
    '"c" 40 56.8',
  ])
  expect(height).toBe(60.8)
})

it.each([
  ['<p><br></p><p>a</p>', 'p 0 0 300 x 16', 'p 0 22.4 300 x 16'],
  ['<h1><br></h1>', 'h1 0 0 300 x 38.4'],
  ['<pre><code><br></code></pre>', 'pre 0 0 300 x 16'],
  ['<ul><li><p><br></p></li><li>a</li></ul>', 'li 40 0 260 x 16', 'li 40 22.4 260 x 16'],
  ['<p></p>', 'p 0 0 300 x 0'],
])('creates a line for each line break in %s', (html, ...expected) => {
  expect(layOut(html).nodes.filter(node => /^(?:p|h1|pre|li) /.test(node))).toEqual(expect.arrayContaining(expected))
})

it('gives the cells of a row the height of the tallest one', () => {
  const table = '<table><tr><td>a</td><td>b<br>b</td><td>c</td></tr><tr><td>d</td></tr></table>'
  expect(layOut(table).nodes.filter(node => node.startsWith('t'))).toEqual([
    'table 0 0 300 x 48',
    'td 0 0 100 x 32',
    'td 100 0 100 x 32',
    'td 200 0 100 x 32',
    'td 0 32 100 x 16',
  ])
})

it.each<[string, string[], string, string]>([
  ['by their flex factors', ['0 0 100 x 16', '100 0 200 x 16'], '', 'flex: 2'],
  ['equally', ['0 0 145 x 16', '155 0 145 x 16'], 'gap: 10px', ''],
  ['in a column', ['0 0 300 x 16', '0 26 300 x 16'], 'gap: 10px; flex-direction: column', ''],
])('lays out flex items %s', (_, expected, style, second) => {
  const first = second ? 'flex: 1' : ''
  const html = `<div style="display: flex; ${style}"><div style="${first}">a</div><div style="${second}">b</div></div>`
  const boxes = layOut(html).nodes.filter(node => node.startsWith('div'))
  expect(boxes.slice(1)).toEqual(expected.map(box => `div ${box}`))
})

it('joins texts with similar baselines to lines', () => {
  expect(layOut('<p>water is H<sub>2</sub></p><p>next one</p>').lines).toEqual([
    { y: 12, text: 'water is H2' },
    { y: 38, text: 'next one' },
  ])
})
