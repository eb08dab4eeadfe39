import { expect, test } from 'vitest'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { openForTyping } from '../testing.ts'

const { createBlock: block, createText: text } = build

test.each([
  [
    'lines',
    '<p>one<br>two<br><br>three</p>',
    [block([text('one')]), block([text('two')]), block(), block([text('three')])],
  ],
  [
    'a row of a table as a line',
    '<table><tbody>\n<tr>\n<td>a</td>\n<td>1</td></tr>\n<tr><td><p>b</p></td></tr></tbody></table>',
    [block([text('a 1')]), block([text('b')])],
  ],
  [
    'colours, but for those that name none',
    '<span style="color: var(--a); background: transparent">plain</span> <span style="color: #f00">red</span>',
    [block([text('plain'), text(' '), build.createColor('red', [text('red')])])],
  ],
  [
    'links that may be opened',
    '<a class="button" href="//a.example">link</a> and <a href="javascript:alert(1)">text</a>',
    [block([build.createLink('//a.example', 'link'), text(' and text')])],
  ],
  [
    'pictures that may be shown',
    '<img src="https://a.example/b.png"><img src="http://a.example/b.png"><img data-uuid="../../x">',
    [build.createImage('https://a.example/b.png')],
  ],
])('pasting brings %s', async (_, html, elements) => {
  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML(html)
  expect(handle.save()).toEqual(build.createRoot(elements))
})

test('emojis, mentions and pictures can be copied', async () => {
  const element = build.createRoot([
    block([text('a '), build.createCustomEmoji(4), build.createStandardEmoji('🎉'), build.createMention(7)]),
    build.createUploadedImage('0d9f4c0e-4a5c-4b54-9b5e-3f2b2a1c7d10'),
    build.createImage('https://a.example/b.gif'),
    block([build.createTaggedGroup(5), build.createSpoiler([text('b')])]),
  ])
  const { editor, handle } = await openForTyping()
  editor.commands.setContent(openDocument(element))
  editor.commands.selectAll()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  editor.commands.clearContent()
  editor.view.pasteHTML(dom.innerHTML)
  expect(handle.save()).toEqual(element)
})
