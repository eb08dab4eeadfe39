import { getSchema, type JSONContent } from '@tiptap/core'
import fc from 'fast-check'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { schemaExtensions } from '../schema/extensions.ts'
import { DisplayContentConverter } from './displayContentConverter.ts'
import { DisplayElementBuilder as build } from './displayElementBuilder.ts'
import { openDocument } from './openDocument.ts'

const schema = getSchema(schemaExtensions)
const open = (...elements: P.Display.Element[]) => openDocument(build.createRoot(elements))!
const textOf = ({ text = '', content = [] }: JSONContent): string => text + content.map(textOf).join('')
const line = (text: string) => json.createParagraph(json.createText(text))
const [a, b] = ['a', 'b'].map(build.createText) as [P.Display.Element, P.Display.Element]
const [lineA, lineB] = [build.createBlock([a]), build.createBlock([b])]
const picture = build.createImage('https://a.example/b.png')
const jsonPicture = json.createImage({ customSource: 'https://a.example/b.png' })

test.each([
  [
    'text outside a block',
    open(a, build.createBold([b])),
    [json.createParagraph([json.createText('a'), json.applyBold(json.createText('b'))])],
  ],
  [
    'a mark around blocks',
    open(build.createBold([lineA])),
    [json.createParagraph(json.applyBold(json.createText('a')))],
  ],
  ['a picture in a line', open(build.createBlock([a, picture, b])), [line('a'), jsonPicture, line('b')]],
  [
    'nested styles, of which the innermost wins',
    open(build.createColor('red', [build.createFont('Georgia', [build.createColor('blue', [a])])])),
    [
      json.createParagraph({
        ...json.createText('a'),
        marks: [{ type: 'textStyle', attrs: { color: 'rgb(0, 0, 255)', fontFamily: 'Georgia' } }],
      }),
    ],
  ],
  [
    'a nested list',
    open(build.createUnorderedList([lineA, build.createUnorderedList([lineB]), picture])),
    [json.createUnorderedList(json.createListItem([line('a'), json.createUnorderedList(line('b')), jsonPicture]))],
  ],
  [
    'a summary with blocks',
    open(build.createDetails([lineA, picture], [])),
    [json.createDetails([json.createText('a')], [jsonPicture])],
  ],
  [
    'a link whose text names another site',
    open(build.createBlock([build.createLink('https://spy.example', 'bank.com')])),
    [
      json.createParagraph({
        ...json.createText('bank.com'),
        marks: [{ type: 'mLink', attrs: { href: 'https://bank.com' } }],
      }),
    ],
  ],
  [
    'two adjacent links whose texts together name another site',
    open(
      build.createBlock([
        build.createLink('https://spy.example/1', 'ba'),
        build.createText('\u200B'),
        build.createLink('//spy.example', 'nk.com'),
      ]),
    ),
    [
      json.createParagraph([
        { type: 'text', text: 'ba', marks: [{ type: 'mLink', attrs: { href: 'https://bank.com' } }] },
        json.createText('\u200B'),
        { type: 'text', text: 'nk.com', marks: [{ type: 'mLink', attrs: { href: 'https://bank.com' } }] },
      ]),
    ],
  ],
  ['an empty text', open(build.createBlock([build.createText('')])), [json.createParagraph()]],
])('converts %s to a document that the editor accepts', (_, doc, content) => {
  expect(doc.content).toEqual(content)
})

test('shows an unsupported element as one block, and saves it unchanged', () => {
  const table = new P.Display.Element({ kind: P.Display.ElementKind.Table(new P.Display.Table()) })
  const root = build.createRoot([lineA, table, build.createBlock([table])])
  const node = schema.nodeFromJSON(openDocument(root))
  expect(node.childCount).toBe(3)
  expect(DisplayContentConverter.toTorvelFromJSONContent(node.toJSON())).toEqual(root)
})

const { element } = fc.letrec<{ element: P.Display.Element; children: P.Display.Element[] }>(tie => {
  const { createCustomEmoji, createMention, createStandardEmoji, createLink, createInlineCode, createCodeBlock } = build
  const around = [
    ...[build.createBlock, build.createBlockQuotes, build.createOrderedList, build.createUnorderedList],
    ...[build.createBold, build.createItalic, build.createSpoiler, build.createSubscript],
    (children: P.Display.Element[]) => build.createHeading(children, 1),
    (children: P.Display.Element[]) => build.createColor('red', children),
    (children: P.Display.Element[]) => build.createFont('Georgia', children),
    (children: P.Display.Element[]) => build.createDetails(children.slice(1), children.slice(0, 1)),
  ]
  return {
    children: fc.array(tie('element'), { maxLength: 3 }),
    element: fc.oneof(
      { depthSize: 'medium', withCrossShrink: true },
      fc.constantFrom('', ' ', 'word').map(build.createText),
      fc.constantFrom(
        ...[
          createCustomEmoji(1),
          createMention(1),
          createStandardEmoji('🎉'),
          createLink('javascript:alert(1)', 'link'),
        ],
        ...[createInlineCode('code'), createCodeBlock('code'), picture, new P.Display.Element()],
      ),
      fc.tuple(fc.constantFrom(...around), tie('children')).map(([create, children]) => create(children)),
    ),
  }
})

test('opens any message without losing text, and saves the same result each time after the first', () => {
  fc.assert(
    fc.property(fc.array(element, { maxLength: 4 }), elements => {
      const opened = openDocument(build.createRoot(elements))!
      expect(() => schema.nodeFromJSON(opened).check()).not.toThrow()
      expect([...textOf(opened)].sort()).toEqual(
        [...textOf(DisplayContentConverter.toJSON(build.createRoot(elements)))].sort(),
      )
      const saved = DisplayContentConverter.toTorvelFromJSONContent(opened)
      expect(DisplayContentConverter.toTorvelFromJSONContent(openDocument(saved)!)).toEqual(saved)
    }),
  )
})
