import type { JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { linkAddresses } from './linkAddresses.ts'

/** Links in short: `[text](address)`. */
const short = ({ text = '', marks = [], content = [] }: JSONContent): string => {
  const link = marks.find(({ type }) => type === 'mLink')
  return link ? `[${text}](${link.attrs!.href})` : text + content.map(short).join('')
}
const { createInlineCode, createLink, createText } = json

test.each([
  ['at the end', [createText('see a.com/b')], 'see [a.com/b](https://a.com/b)'],
  [
    'in punctuation',
    [createText('(https://a.example/b), c@a.com.')],
    '([https://a.example/b](https://a.example/b)), [c@a.com](mailto:c@a.com).',
  ],
  ['none', [createText('Node.js e.g. 1.5 a.com1 javascript:b.com')], 'Node.js e.g. 1.5 a.com1 javascript:b.com'],
  [
    'that was continued after its link',
    [createLink('https://a.com/b', 'https://a.com/b'), createText('cd!')],
    '[https://a.com/bcd](https://a.com/bcd)!',
  ],
  ['with a link of its own', [createLink('a.com', 'https://a.com/b')], '[a.com](https://a.com/b)'],
  ['in code', [createInlineCode('a.com')], 'a.com'],
  ['beside an emoji', [json.createCustomEmoji(1), createText('a.com')], '[a.com](https://a.com)'],
])('an address %s', (_, line, expected) => {
  expect(short(linkAddresses(json.createBlockQuote(json.createParagraph(line))))).toBe(expected)
})
