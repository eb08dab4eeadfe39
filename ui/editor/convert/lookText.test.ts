import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { MarkName } from '../model/names.ts'
import { DisplayContentConverter as convert } from './displayContentConverter.ts'
import { LookElementBuilder as build } from './lookElementBuilder.ts'

const { TorvelUint8 } = P.TorvelRuntime
const doc = (...content: JSONContent[]): JSONContent => ({ type: 'doc', content })
const box = (...elements: P.Look.Element[]) =>
  P.Look.Element.Display(new P.Look.Display({ elements: new P.Look.Elements(elements) }))
const text = build.createText('text')
const line = build.createBlock([text])
const jsonLine = (...marks: JSONContent['marks'] & {}) =>
  json.createParagraph({ ...json.createText('text'), ...(marks.length && { marks }) })
const style = (attrs: Record<string, string>) => ({ type: MarkName.TextStyle, attrs })

test.each([
  ['an empty line', build.createBlock(), json.createParagraph()],
  ['a list', build.createUnorderedList([line, line]), json.createUnorderedList([jsonLine(), jsonLine()])],
  ['a toggle list', build.createDetails([text], [line]), json.createDetails([json.createText('text')], [jsonLine()])],
  ['a heading', build.createHeading([text], 2), json.createHeading(2, json.createText('text'))],
  ['an emoji', build.createBlock([build.createEmoji(42)]), json.createParagraph(json.createCustomEmoji(42))],
  ['a spoiler', build.createBlock([build.createSpoiler([text])]), jsonLine({ type: MarkName.MSpoiler })],
  ['a color', build.createBlock([build.createFontColor('red', [text])]), jsonLine(style({ color: 'rgb(255, 0, 0)' }))],
  [
    'a translucent background',
    build.createBlock([build.createBackgroundColor('rgba(255, 0, 0, 0.25)', [text])]),
    jsonLine(style({ backgroundColor: 'rgba(255, 0, 0, 0.25)' })),
  ],
])('opens %s of a box in the editor and saves it unchanged', (_, element, node) => {
  expect(convert.toJSONFromLook(box(element))).toEqual(doc(node))
  expect(convert.toLookTorvelFromJSONContent(doc(node))).toEqual(box(element))
})

test('keeps the text of links in a box, and drops mentions and pictures', () => {
  const content = [json.createLink('text', 'https://a.example'), json.createMention(7), json.createImage({ uuid: '1' })]
  expect(convert.toLookTorvelFromJSONContent(doc(json.createParagraph(content)))).toEqual(box(line))
})

test('opens a box with opaque colors, headings for font sizes in any unit, and at least one line', () => {
  const faint = new P.Look.ColorElements(
    new P.Look.Color(new P.Look.Red(255), new P.Look.Green(0), new P.Look.Blue(0), new P.Look.Opacity(50)),
    new P.Look.Elements([text]),
  )
  const relative = new P.Look.FontSize(P.Look.Unit.Percentage(new TorvelUint8(24)), new P.Look.Elements([text]))
  expect(convert.toJSONFromLook(box(P.Look.Element.FontColor(faint), P.Look.Element.FontSize(relative)))).toEqual(
    doc(
      { ...json.createText('text'), marks: [style({ color: 'rgb(255, 0, 0)' })] },
      json.createHeading(2, json.createText('text')),
    ),
  )
  expect(convert.toJSONFromLook(P.Look.Element.Display(new P.Look.Display()))).toEqual(doc(json.createParagraph()))
  expect(() => convert.toJSONFromLook(line)).toThrow('Passed element is not a root (display) element.')
})
