import type { Editor, JSONContent } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { openForTyping } from '../testing.ts'

const { createBlock, createLink, createRoot, createText } = build
const line = (...elements: ReturnType<typeof createText>[]) => createRoot([createBlock(elements)])

/** Returns the text of a node, with links in the form `<text=address>`. */
const short = ({ text = '', marks = [], content = [] }: JSONContent): string => {
  const link = marks.find(({ type }) => type === 'mLink')
  return link ? `<${text}=${link.attrs!.href}>` : text + content.map(short).join('')
}
const shortOf = (editor: Editor) => short(editor.getJSON()).trim()

test.each([
  ['see a.com/b', 'see <a.com/b=https://a.com/b>'],
  ['(https://a.example/b), c@a.com.', '(<https://a.example/b=https://a.example/b>), <c@a.com=mailto:c@a.com>.'],
  ['Node.js e.g. 1.5 a.com1 javascript:b.com col·legi.cat', null],
  ['README.md, setup.py main.rs:10 a.zip', null],
  ['https://README.md', '<https://README.md=https://README.md>'],
  ['www.site.rs', '<www.site.rs=https://www.site.rs>'],
  ['site.sh/a me@site.sh', '<site.sh/a=https://site.sh/a> <me@site.sh=mailto:me@site.sh>'],
  ['a.io b.so c.app d.ai', '<a.io=https://a.io> <b.so=https://b.so> <c.app=https://c.app> <d.ai=https://d.ai>'],
  [
    '見てhttps://a.com/bを、「c.com」で。a.com/wiki/日本',
    '見て<https://a.com/b=https://a.com/b>を、「<c.com=https://c.com>」で。<a.com/wiki/日本=https://a.com/wiki/日本>',
  ],
  ['日本語.jp 한국.com/a', '<日本語.jp=https://日本語.jp> <한국.com/a=https://한국.com/a>'],
  ['https://a.com/b✨✨! https://b.com/❤️', '<https://a.com/b=https://a.com/b>✨✨! <https://b.com/=https://b.com/>❤️'],
  ['“a.com/b” c.com/d؟', '“<a.com/b=https://a.com/b>” <c.com/d=https://c.com/d>؟'],
  ['✨a.com/b ✨.com', '✨<a.com/b=https://a.com/b> <✨.com=https://✨.com>'],
  ['`a.com` b', 'a.com b'],
])('finds the same links in %j when it is typed, pasted, sent and read', async (text, expected) => {
  const { editor, handle } = await openForTyping()
  editor.view.focus()
  await userEvent.keyboard(text)
  const sent = openDocument(handle.save())!
  await userEvent.keyboard(' ')
  expect(shortOf(editor)).toBe(expected ?? text)
  expect(short(sent)).toBe(expected ?? text)

  if (text.includes('`')) return
  editor.commands.clearContent()
  editor.view.pasteText(text)
  expect(shortOf(editor)).toBe(expected ?? text)
})

test.each([
  ['part of an address', line(createLink('https://a.com/bcd')), [15, 16], 'X', line(createLink('https://a.com/Xcd'))],
  ['the end of an address', line(createLink('https://a.com/bcd')), [16, 18], '', line(createLink('https://a.com/b'))],
  [
    'the text after an address',
    line(createLink('https://a.com/b')),
    [16, 16],
    'c!',
    line(createLink('https://a.com/bc'), createText('!')),
  ],
  [
    'the text after an address in a script without spaces',
    line(createLink('https://a.com/b/')),
    [17, 17],
    '를',
    line(createLink('https://a.com/b/'), createText('를')),
  ],
  [
    'the text of a link',
    line(createLink('https://a.com/b', 'here')),
    [2, 3],
    'E',
    line(createLink('https://a.com/b', 'hEre')),
  ],
] as const)('saves the correct link after an edit of %s', async (_, element, [from, to], text, expected) => {
  const { editor, handle } = await openForTyping({ element })
  editor.view.dispatch(editor.state.tr.insertText(text, from, to))
  expect(handle.save()).toEqual(expected)
})

test('keeps the address of a pasted link, and converts a pasted address to a link', async () => {
  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML('<a href="https://shop.com/item/1">shop.com</a> or a.com/b here')
  expect(handle.save()).toEqual(
    line(
      createLink('https://shop.com/item/1', 'shop.com'),
      createText(' or '),
      createLink('https://a.com/b', 'a.com/b'),
      createText(' here'),
    ),
  )
})

test.each([
  ['words', '<p>[see here]</p>', '<see here=https://new.com/a>+'],
  ['a file name', '<p>[README.md]</p>', '<README.md=https://new.com/a>+'],
  ['the text of a link', '<p><a href="https://old.com">[here]</a></p>', '<here=https://new.com/a>+'],
  ['an address', '<p>at [old.com/b] so</p>', 'at <https://new.com/a=https://new.com/a>+ so'],
  [
    'a linked address',
    '<p><a href="https://old.com">[https://old.com]</a></p>',
    '<https://new.com/a=https://new.com/a>+',
  ],
  [
    'an address in the text of a link',
    '<p><a href="https://old.com">see [b.com] now</a></p>',
    '<see =https://old.com><https://new.com/a=https://new.com/a>+< now=https://old.com>',
  ],
  ['several lines', '<p>[a</p><p>b]</p>', '<https://new.com/a=https://new.com/a>+'],
  ['code', '<p><code>[a]</code></p>', 'https://new.com/a+'],
])('links or replaces %s when an address is pasted over it', async (_, html, expected) => {
  const { editor } = await openForTyping()
  editor.commands.setContent(html)
  const at = (sign: string) => {
    let found = 0
    editor.state.doc.descendants(({ text }, pos) => {
      if (text?.includes(sign)) found = pos + text.indexOf(sign)
    })
    editor.view.dispatch(editor.state.tr.delete(found, found + 1))
    return found
  }
  const [from, to] = [at('['), at(']')]
  editor.commands.setTextSelection({ from, to })
  editor.view.pasteText('https://new.com/a')
  editor.view.dispatch(editor.state.tr.insertText('+'))
  expect(shortOf(editor)).toBe(expected)
})
