import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { DisplayContentConverter as convert } from './displayContentConverter.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'

const { ElementKind } = P.Display
const text = build.createText('text')
const line = build.createBlock([text])
const doc = (...content: JSONContent[]): JSONContent => ({ type: 'doc', content })
const jsonText = (...marks: JSONContent['marks'] & {}) => ({
  ...json.createText('text'),
  ...(marks.length && { marks }),
})
const jsonLine = json.createParagraph(jsonText())
type Case = [name: string, element: P.Display.Element, node: JSONContent]
const inLine = (name: string, element: P.Display.Element, node: JSONContent): Case => [
  name,
  build.createBlock([element]),
  json.createParagraph(node),
]
const style = (attrs: Record<string, string>) => ({ type: MarkName.TextStyle, attrs })
const uuid = '0d9f4c0e-4a5c-4b54-9b5e-3f2b2a1c7d10'

test.each<Case>([
  ['an empty line', build.createBlock(), json.createParagraph()],
  ['a quotation', build.createBlockQuotes([line]), json.createBlockQuote(jsonLine)],
  ['a list', build.createUnorderedList([line, line]), json.createUnorderedList([jsonLine, jsonLine])],
  ['a numbered list', build.createOrderedList([line]), json.createOrderedList(jsonLine)],
  ['a code block', build.createCodeBlock('a\n  b'), json.createCodeBlock('a\n  b')],
  ['a toggle list', build.createDetails([text], [line]), json.createDetails([jsonText()], [jsonLine])],
  ['a heading', build.createHeading([text], 2), json.createHeading(2, jsonText())],
  ['an uploaded picture', build.createUploadedImage(uuid), json.createImage({ uuid })],
  [
    'a GIF',
    build.createImage('https://a.example/b.gif'),
    json.createImage({ customSource: 'https://a.example/b.gif' }),
  ],
  inLine(
    'bold in italic',
    build.createItalic([build.createBold([text])]),
    jsonText({ type: 'bold' }, { type: 'italic' }),
  ),
  inLine('strikethrough', build.createStrikethrough([text]), jsonText({ type: 'strike' })),
  inLine('underline', build.createUnderline([text]), jsonText({ type: 'underline' })),
  inLine('subscript', build.createSubscript([text]), jsonText({ type: 'subscript' })),
  inLine('superscript', build.createSuperscript([text]), jsonText({ type: 'superscript' })),
  inLine('a spoiler', build.createSpoiler([text]), jsonText({ type: 'mSpoiler' })),
  inLine('a color', build.createColor('red', [text]), jsonText(style({ color: 'rgb(255, 0, 0)' }))),
  inLine(
    'a background, which only the editor makes translucent',
    build.createBackgroundColor('red', [text]),
    jsonText(style({ backgroundColor: 'rgba(255, 0, 0, 0.25)' })),
  ),
  inLine('a font', build.createFont('Georgia', [text]), jsonText(style({ fontFamily: 'Georgia' }))),
  inLine('inline code', build.createInlineCode('text'), json.createInlineCode('text')),
  inLine('a link', build.createLink('https://a.example', 'text'), json.createLink('text', 'https://a.example')),
  inLine('an emoji', build.createCustomEmoji(42), json.createCustomEmoji(42)),
  inLine('an emoji character', build.createStandardEmoji('🎉'), json.createStandardEmoji('🎉')),
  inLine('a mention', build.createMention(7), json.createMention(7)),
  inLine('a mentioned group', build.createTaggedGroup(7), json.createTaggedGroup(7)),
])('opens %s in the editor and saves it unchanged', (_, element, node) => {
  const root = build.createRoot([element])
  expect(convert.toJSON(root)).toEqual(doc(node))
  expect(convert.toTorvelFromJSONContent(doc(node))).toEqual(root)
})

const saved = (...content: JSONContent[]) => convert.toTorvelFromJSONContent(doc(json.createParagraph(content)))
const block = (...elements: P.Display.Element[]) => build.createRoot([build.createBlock(elements)])
const link = { type: MarkName.Link, attrs: { href: 'https://a.example' } }
const address = 'https://a.example/b'

test.each([
  [
    'a link drops the marks before it',
    saved(jsonText({ type: 'bold' }, link)),
    block(build.createLink('https://a.example', 'text')),
  ],
  [
    'the marks after a link wrap it',
    saved(jsonText(link, { type: 'bold' })),
    block(build.createBold([build.createLink('https://a.example', 'text')])),
  ],
  [
    'a text style becomes nested font, color and background elements',
    saved(jsonText(style({ color: 'red', backgroundColor: 'blue', fontFamily: 'Georgia' }))),
    block(build.createFont('Georgia', [build.createColor('red', [build.createBackgroundColor('blue', [text])])])),
  ],
  ['a bare address becomes a link', saved(json.createText(address)), block(build.createLink(address))],
  [
    'an address in a spoiler becomes a link in the spoiler',
    saved({ ...json.createText(address), marks: [{ type: MarkName.MSpoiler }] }),
    block(build.createSpoiler([build.createLink(address)])),
  ],
  [
    'neither code nor a word with a format of its own becomes a link',
    saved(json.createInlineCode('index.js'), json.createText(' for '), json.applyBold(json.createText('Node.js'))),
    block(
      build.createInlineCode('index.js'),
      build.createText(' for '),
      build.createBold([build.createText('Node.js')]),
    ),
  ],
  [
    'a link keeps its address if its text names the same host',
    saved(json.createLink('shop.example', 'https://www.shop.example/item/123')),
    block(build.createLink('https://www.shop.example/item/123', 'shop.example')),
  ],
  [
    'a link whose text names another host is pointed to that host, even with several formats',
    saved(
      json.createLink('bank.', 'https://spy.example'),
      json.applyBold(json.createLink('com', 'https://spy.example')),
    ),
    block(
      build.createLink('https://bank.com', 'bank.'),
      build.createBold([build.createLink('https://bank.com', 'com')]),
    ),
  ],
  [
    'a link keeps its address if its text is not the name of a host',
    saved(json.createLink('Node.js', 'https://script.example')),
    block(build.createLink('https://script.example', 'Node.js')),
  ],
  [
    'an emoji in a spoiler stays in it',
    saved(json.applySpoiler(json.createCustomEmoji(4))),
    block(build.createSpoiler([build.createCustomEmoji(4)])),
  ],
  [
    'a line break starts a new block',
    saved(json.createText('a'), json.createNode('hardBreak'), json.createText('b')),
    build.createRoot(['a', 'b'].map(letter => build.createBlock([build.createText(letter)]))),
  ],
  [
    'an address in a sentence stays text',
    saved(json.createText(`see ${address}`)),
    block(build.createText(`see ${address}`)),
  ],
  [
    'emojis and mentions without a numeric ID are dropped',
    saved(
      ...['abc', '', ' ', null].map(id => json.createNode(NodeName.CustomEmoji, undefined, { emojiId: id })),
      json.createNode(NodeName.Mention, undefined, { id: null }),
    ),
    block(),
  ],
  [
    'a picture is saved by its upload instead of its address, and dropped while it is uploading',
    saved(
      json.createImage({ uuid, customSource: address }),
      json.createImage({ file: new File([], 'a.png') }),
      json.createImage({ customSource: ' ' }),
    ),
    block(build.createUploadedImage(uuid)),
  ],
])('when saved, %s', (_, element, expected) => {
  expect(element).toEqual(expected)
})

test('drops elements without a counterpart, and opens an empty text with one line', () => {
  const unknown = [ElementKind.Empty(), ElementKind.Url(new P.Display.Url(address))].map(
    kind => new P.Display.Element({ kind }),
  )
  expect(convert.toJSON(build.createRoot(unknown))).toEqual(doc(json.createParagraph()))
  expect(convert.toTorvelFromJSONContent(doc(json.createNode('hardBreak')))).toEqual(build.createRoot())
  expect(() => convert.toJSON(line)).toThrow('Passed element is not a root element.')
})
