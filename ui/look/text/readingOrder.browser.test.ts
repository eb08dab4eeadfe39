import { expect, it } from 'vitest'
import { layout } from './layout.ts'
import type { LayoutBox, LayoutText } from './types.ts'

const WIDTH = 300
/** Words in one script, numbers and single symbols. Invisible marks belong to their letters. */
const TOKENS = /\p{Script=Hebrew}+|(?:[ء-ي]|\u200d|\u200f)+|[a-z]+|\d+|\S/gu

interface Place {
  text: string
  left: number
}

/** Returns the position of each word and symbol as laid out by the browser, in reading order. */
function placesOnPage(html: string) {
  const block = document.createElement('p')
  block.style.cssText = `position: absolute; top: 0; left: 0; width: ${WIDTH}px; margin: 0; font: 16px sans-serif; unicode-bidi: plaintext`
  block.innerHTML = html
  document.body.append(block)
  const places: Place[] = []
  const texts = document.createTreeWalker(block, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode()) {
    const node = texts.currentNode as Text
    for (const { 0: text, index } of node.data.matchAll(TOKENS)) {
      range.setStart(node, index)
      range.setEnd(node, index + text.length)
      places.push({ text, left: range.getBoundingClientRect().left })
    }
  }
  block.remove()
  return places
}

const textsOf = (box: LayoutBox): LayoutText[] =>
  box.children.flatMap(child => (child.type === 'box' ? textsOf(child) : [child]))
function placesOnCanvas(html: string) {
  const context = document.createElement('canvas').getContext('2d')!
  return textsOf(layout({ html: `<p>${html}</p>`, width: WIDTH }).layoutRoot).flatMap(({ text, x, style }) => {
    context.font = `${style.fontWeight} 16px sans-serif`
    context.direction = style.direction as CanvasDirection
    const widthOf = (end: number) => context.measureText(text.slice(0, end)).width
    return [...text.matchAll(TOKENS)].map(({ 0: token, index }): Place => {
      const left = style.direction === 'rtl' ? x - widthOf(index + token.length) : x + widthOf(index)
      return { text: token.replace(/\u200d|\u200f/g, ''), left }
    })
  })
}

it.each([
  'שלום <b>עולם</b> יפה.',
  'abc שלום <b>עולם</b> (12) אב, def.',
  'שלום abc <i>de</i> 3.5% (fg) "עולם"!',
  'مرح<b>با بك</b>مرحبا 12 de.',
  'abc שלום 😀 <b>עולם</b> 😀 de',
  'A long sentence with שלום עולם יפה <b>מאוד שממשיך</b> 12 הלאה, abc.',
  '12. (<b>3</b>)',
])('positions all words of %j like the browser', html => {
  const expected = placesOnPage(html)
  const places = placesOnCanvas(html)
  expect(places.map(({ text }) => text)).toEqual(expected.map(({ text }) => text))
  for (const [at, { text, left }] of places.entries())
    expect(Math.abs(left - expected[at]!.left), `${text}: ${left} and ${expected[at]!.left}`).toBeLessThan(1.5)
})
