import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { openForTyping, outlineOf } from '../testing.ts'

const { createBlock: block, createText: text } = build

/** Returns a list item as an office program writes it. */
const officeItem = (sign: string, level: number, words: string) =>
  `<p class=MsoListParagraph style='text-indent:-18pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
  style='font-family:Symbol'><span style='mso-list:Ignore'>${sign}<span style='font:7pt "Times New Roman"'>&nbsp;&nbsp;
  </span></span></span><![endif]>${words}</p>`

/** Returns a list item as a web-based office program writes it. */
const webItem = (list: string, level: number, words: string) =>
  `<div class="ListContainerWrapper">${list}<li data-aria-level="${level}">${words}</li></div>`

/** The picture that an online document uses for the box of a checklist. */
const box = '<img aria-roledescription="checkbox" src="https://a.example/b.png">'

test.each([
  ['lines', '<p>one<br>two<br><br>three</p>', 'paragraph(one) paragraph(two) paragraph paragraph(three)'],
  ['lines without a paragraph', '12 Long Street<br>Springfield', 'paragraph(12 Long Street) paragraph(Springfield)'],
  ['lines of a heading', '<h2>one<br>two</h2>', 'heading(one) heading(two)'],
  ['lines of code', '<pre>one<br>  two</pre>', 'codeBlock(one\n  two)'],
  [
    'a summary as one line',
    '<details><summary>one<br>two</summary><p>three</p></details>',
    'details(detailsSummary(one two) detailsContent(paragraph(three)))',
  ],
  [
    'line breaks in preformatted text',
    '<span style="white-space: pre-wrap">one\n  two</span>',
    'paragraph(one) paragraph(  two)',
  ],
  [
    'leading and trailing spaces in preformatted text',
    '<div style="white-space: pre-wrap"> one <b>two</b> </div>',
    'paragraph( one  two  )',
  ],
  [
    'the indentation of code from an editor',
    `<div style="white-space: pre"><div><span>if</span> (a)</div><div><span>    </span><span>b()</span></div><br>
    <div>\tc()</div></div>`,
    'paragraph(if (a)) paragraph(    b()) paragraph paragraph(\tc())',
  ],
  [
    'the indentation of code in a table',
    `<table><tr><td></td>\n<td style="white-space: pre">if (a)</td></tr>
    <tr><td></td><td style="white-space: pre">  <span>b</span>()</td></tr></table>`,
    'paragraph(if (a)) paragraph(  b())',
  ],
  [
    'blank lines, but no line breaks at the end of a block',
    '<div>one<br></div>\n<div><br></div><p>&nbsp;</p><p>two</p><br><p>three</p>',
    'paragraph(one) paragraph paragraph paragraph(two) paragraph paragraph(three)',
  ],
  [
    'a table row as a line',
    '<table><tbody>\n<tr>\n<td>a</td>\n<td>1</td></tr>\n<tr><td></td><td></td></tr><tr><td><p>b</p></td></tr></tbody></table>',
    'paragraph(a 1) paragraph paragraph(b)',
  ],
  [
    'the lines of an email that uses tables for layout',
    '<table><tr><td><table><tr><td><p>one</p><p>two</p></td></tr></table></td><td>three</td></tr></table>',
    'paragraph(one) paragraph(two) paragraph(three)',
  ],
  [
    'lists from office programs without the bullets in their text',
    ['·One', 'oInner', '·Two'].map(item => officeItem(item[0]!, item[0] === 'o' ? 2 : 1, item.slice(1))).join('\n'),
    'bulletList(listItem(paragraph(One) bulletList(listItem(paragraph(Inner)))) listItem(paragraph(Two)))',
  ],
  [
    'lists from web-based office programs, where each item is a list of its own',
    [
      webItem('<ul>', 1, 'One'),
      webItem('<ul>', 2, 'Inner'),
      webItem('<ul>', 1, 'Two'),
      webItem('<ol>', 1, 'First'),
      webItem('<ol start="2">', 1, 'Second'),
    ].join(''),
    'bulletList(listItem(paragraph(One) bulletList(listItem(paragraph(Inner)))) listItem(paragraph(Two))) ' +
      'orderedList(listItem(paragraph(First)) listItem(paragraph(Second)))',
  ],
  [
    'the boxes of a checklist as characters',
    ['true', 'false'].map(isDone => `<li role="checkbox" aria-checked="${isDone}">${box}<p>a</p></li>`).join(''),
    'bulletList(listItem(paragraph(☑ a)) listItem(paragraph(☐ a)))',
  ],
  [
    'the bullets and numbers of slides with a space after them',
    ['n', '2.'].map(sign => `<div><span style="mso-special-format:bullet">${sign}</span>a</div>`).join(''),
    'paragraph(• a) paragraph(2. a)',
  ],
  [
    'unsupported list numbers as text',
    `<ol><li>one</li></ol><ol start="4"><li>four</li><li>five</li></ol>${officeItem('b)', 1, 'letter')}`,
    'orderedList(listItem(paragraph(one))) paragraph(4. four) paragraph(5. five) paragraph(b) letter)',
  ],
  [
    'a list together with the quote around it',
    '<blockquote><ul><li>one</li></ul></blockquote>',
    'blockquote(bulletList(listItem(paragraph(one))))',
  ],
  ['emojis that other chats copy as pictures', 'Hi <img alt="🎉" src="https://a.example/b.png">!', 'paragraph(Hi 🎉!)'],
])('pastes %s', async (_, html, expected) => {
  const { editor } = await openForTyping()
  editor.view.pasteHTML(html)
  expect(outlineOf(editor)).toBe(expected)
})

test.each([
  [
    'text without the colors and fonts of other pages',
    '<span style="color: red; font-family: Georgia">plain</span>',
    [block([text('plain')])],
  ],
  [
    'only links with a safe address',
    '<a class="button" href="//a.example">link</a> and <a href="javascript:alert(1)">text</a>',
    [block([build.createLink('//a.example', 'link'), text(' and text')])],
  ],
  [
    'only pictures with a safe address',
    `<img src="https://a.example/b.png"><img src="http://a.example/b.png"><img data-uuid="../../x">
    <img src="https://a.example/opened.gif" width="1" height="1">`,
    [build.createImage('https://a.example/b.png')],
  ],
])('pastes %s', async (_, html, elements) => {
  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML(html)
  expect(handle.save()).toEqual(build.createRoot(elements))
})

test('pastes each line of plain text as a paragraph, and everything in a summary as one line', async () => {
  const { editor } = await openForTyping()
  editor.view.pasteText('one\n\n2. two\r\n  three')
  expect(outlineOf(editor)).toBe('paragraph(one) paragraph paragraph(2. two) paragraph(  three)')
  editor.chain().clearContent().setDetails().run()
  editor.view.pasteText('one\ntwo')
  expect(outlineOf(editor)).toBe('details(detailsSummary(one two) detailsContent(paragraph))')
  editor.view.pasteHTML('<ul><li>, a</li><li>b</li></ul><img src="https://a.example/b.png">')
  expect(outlineOf(editor)).toBe('details(detailsSummary(one two, a b) detailsContent(paragraph)) mImage')
})

test('splits a line when several lines are pasted into it, and keeps several lines of code as a block', async () => {
  const { editor } = await openForTyping()
  const pasteWithin = (html: string) => {
    editor.chain().setContent('<p>xy</p>').setTextSelection(2).run()
    editor.view.pasteHTML(html)
    return outlineOf(editor)
  }
  expect(pasteWithin('a<br><br>b')).toBe('paragraph(xa) paragraph paragraph(by)')
  expect(pasteWithin('<pre>a</pre>')).toBe('paragraph(xay)')
  expect(pasteWithin('<pre>a\nb</pre>')).toBe('paragraph(x) codeBlock(a\nb) paragraph(y)')
  // The copied HTML when everything is selected.
  editor.chain().setContent('<p>a</p>').selectAll().run()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect(pasteWithin(dom.innerHTML)).toBe('paragraph(xay)')
})

test('pastes several lines from a code editor as a code block, and a single one as text', async () => {
  const { editor } = await openForTyping()
  const pasteWithin = (text: string) => {
    editor.chain().setContent('<p>xy</p>').setTextSelection(2).run()
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', text)
    clipboardData.setData('vscode-editor-data', '{"mode":"typescript"}')
    editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    return outlineOf(editor)
  }
  expect(pasteWithin('a')).toBe('paragraph(xay)')
  expect(pasteWithin('a\n  b')).toBe('paragraph(x) codeBlock(a\n  b) paragraph(y)')
})

test('ends inline code after it is pasted, so that text typed after it is not code', async () => {
  const { editor } = await openForTyping()
  editor.view.focus()
  editor.view.pasteHTML('<code>a</code>')
  await userEvent.keyboard(' b')
  expect(editor.getHTML()).toBe('<p><code class="de-code">a</code> b</p>')
})

test('uploads a pasted picture that is embedded in the HTML', async () => {
  const { editor } = await openForTyping()
  const canvas = document.createElement('canvas')
  canvas.getContext('2d')!.fillRect(10, 10, 20, 20)
  editor.view.pasteHTML(`<p>a<img src="${canvas.toDataURL()}"></p>`)
  expect(outlineOf(editor)).toBe('paragraph(a) mImage')
  expect(editor.getJSON().content[1]!.attrs!.file).toMatchObject({ type: 'image/png' })
})

test('pastes the text of cells that an office program copied together with a picture of them', async () => {
  const { editor } = await openForTyping()
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File(['x'], 'cells.png', { type: 'image/png' }))
  clipboardData.setData('text/html', '<style>td { color: black }</style><table><tr><td>1</td><td>2</td></tr></table>')
  editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(outlineOf(editor)).toBe('paragraph(1 2)')
})

test('copies a blank line with a `<br>`, so that other programs show it', async () => {
  const { editor } = await openForTyping()
  editor.chain().setContent('<p>a</p><p></p><p>b</p>').selectAll().run()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect(dom.querySelectorAll('p')[1]!.innerHTML).toBe('<br>')
  editor.view.pasteHTML(dom.innerHTML)
  expect(outlineOf(editor)).toBe('paragraph(a) paragraph paragraph(b)')
})

test('keeps emojis, mentions, pictures and chosen colors when a text is copied and pasted', async () => {
  const element = build.createRoot([
    block([text('a '), build.createCustomEmoji(4), build.createStandardEmoji('🎉'), build.createMention(7)]),
    build.createUploadedImage('0d9f4c0e-4a5c-4b54-9b5e-3f2b2a1c7d10'),
    build.createImage('https://a.example/b.gif'),
    block([build.createTaggedGroup(5), build.createSpoiler([text('b')])]),
    block([
      build.createFont('Georgia', [build.createColor('red', [build.createBackgroundColor('blue', [text('c')])])]),
    ]),
  ])
  const { editor, handle } = await openForTyping()
  editor.commands.setContent(openDocument(element))
  editor.commands.selectAll()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  editor.commands.clearContent()
  editor.view.pasteHTML(dom.innerHTML)
  expect(handle.save()).toEqual(element)
})

test.each([
  [
    'a summary',
    '.de-details-summary',
    'paragraph details(detailsSummary(a b c d) detailsContent(paragraph)) codeBlock',
  ],
  ['code', 'pre code', 'paragraph details(detailsSummary detailsContent(paragraph)) codeBlock(a b\nc d)'],
])('keeps selected lines together when they are dropped into %s', async (_, place, expected) => {
  const { editor, find } = await openForTyping()
  const blocks = '<details><summary></summary></details><pre><code></code></pre>'
  editor.commands.setContent(`<p>a b</p><p>c d</p>${blocks}`)
  editor.commands.setTextSelection({ from: 1, to: 9 })
  const { left, top, height } = find(place)!.getBoundingClientRect()
  const dataTransfer = new DataTransfer()
  const event = (type: string) =>
    new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true, clientX: left + 2, clientY: top + height / 2 })
  editor.view.dom.querySelector('p')!.dispatchEvent(event('dragstart'))
  find(place)!.dispatchEvent(event('drop'))
  expect(outlineOf(editor)).toBe(expected)
})
