import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openDocument } from '../convert/openDocument.ts'
import { openForTyping, outlineOf } from '../testing.ts'

const { createBlock: block, createText: text } = build

/** How an office program writes an item of a list. */
const officeItem = (sign: string, level: number, words: string) =>
  `<p class=MsoListParagraph style='text-indent:-18pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
  style='font-family:Symbol'><span style='mso-list:Ignore'>${sign}<span style='font:7pt "Times New Roman"'>&nbsp;&nbsp;
  </span></span></span><![endif]>${words}</p>`

/** How one on the web does. */
const webItem = (list: string, level: number, words: string) =>
  `<div class="ListContainerWrapper">${list}<li data-aria-level="${level}">${words}</li></div>`

/** How an online document draws the box of a checklist. */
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
    'line ends that a page shows',
    '<span style="white-space: pre-wrap">one\n  two</span>',
    'paragraph(one) paragraph(  two)',
  ],
  [
    'blanks at the end of words that keep them',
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
    'blank lines, but not those that end a block',
    '<div>one<br></div>\n<div><br></div><p>&nbsp;</p><p>two</p><br><p>three</p>',
    'paragraph(one) paragraph paragraph paragraph(two) paragraph paragraph(three)',
  ],
  [
    'a row of a table as a line',
    '<table><tbody>\n<tr>\n<td>a</td>\n<td>1</td></tr>\n<tr><td></td><td></td></tr><tr><td><p>b</p></td></tr></tbody></table>',
    'paragraph(a 1) paragraph paragraph(b)',
  ],
  [
    'the lines of a mail that is laid out by tables',
    '<table><tr><td><table><tr><td><p>one</p><p>two</p></td></tr></table></td><td>three</td></tr></table>',
    'paragraph(one) paragraph(two) paragraph(three)',
  ],
  [
    'lists of office programs without their drawn bullets',
    ['·One', 'oInner', '·Two'].map(item => officeItem(item[0]!, item[0] === 'o' ? 2 : 1, item.slice(1))).join('\n'),
    'bulletList(listItem(paragraph(One) bulletList(listItem(paragraph(Inner)))) listItem(paragraph(Two)))',
  ],
  [
    'lists whose items come alone from the web',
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
    'the boxes of a checklist without their pictures',
    ['true', 'false'].map(isDone => `<li role="checkbox" aria-checked="${isDone}">${box}<p>a</p></li>`).join(''),
    'bulletList(listItem(paragraph(☑ a)) listItem(paragraph(☐ a)))',
  ],
  [
    'the bullets and numbers of slides apart from the words',
    ['n', '2.'].map(sign => `<div><span style="mso-special-format:bullet">${sign}</span>a</div>`).join(''),
    'paragraph(• a) paragraph(2. a)',
  ],
  [
    'numbers that no list of ours can have as text',
    `<ol><li>one</li></ol><ol start="4"><li>four</li><li>five</li></ol>${officeItem('b)', 1, 'letter')}`,
    'orderedList(listItem(paragraph(one))) paragraph(4. four) paragraph(5. five) paragraph(b) letter)',
  ],
  [
    'a list with the quote around it',
    '<blockquote><ul><li>one</li></ul></blockquote>',
    'blockquote(bulletList(listItem(paragraph(one))))',
  ],
  ['emojis that other chats draw', 'Hi <img alt="🎉" src="https://a.example/b.png">!', 'paragraph(Hi 🎉!)'],
])('pasting brings %s', async (_, html, expected) => {
  const { editor } = await openForTyping()
  editor.view.pasteHTML(html)
  expect(outlineOf(editor)).toBe(expected)
})

test.each([
  [
    'no colours and fonts of other pages',
    '<span style="color: red; font-family: Georgia">plain</span>',
    [block([text('plain')])],
  ],
  [
    'links that may be opened',
    '<a class="button" href="//a.example">link</a> and <a href="javascript:alert(1)">text</a>',
    [block([build.createLink('//a.example', 'link'), text(' and text')])],
  ],
  [
    'pictures that may be shown',
    `<img src="https://a.example/b.png"><img src="http://a.example/b.png"><img data-uuid="../../x">
    <img src="https://a.example/opened.gif" width="1" height="1">`,
    [build.createImage('https://a.example/b.png')],
  ],
])('pasting brings %s', async (_, html, elements) => {
  const { editor, handle } = await openForTyping()
  editor.view.pasteHTML(html)
  expect(handle.save()).toEqual(build.createRoot(elements))
})

test('every line of a text is one, and a toggle list keeps its summary in one', async () => {
  const { editor } = await openForTyping()
  editor.view.pasteText('one\n\n2. two\r\n  three')
  expect(outlineOf(editor)).toBe('paragraph(one) paragraph paragraph(2. two) paragraph(  three)')
  editor.chain().clearContent().setDetails().run()
  editor.view.pasteText('one\ntwo')
  expect(outlineOf(editor)).toBe('details(detailsSummary(one two) detailsContent(paragraph))')
  editor.view.pasteHTML('<ul><li>, a</li><li>b</li></ul><img src="https://a.example/b.png">')
  expect(outlineOf(editor)).toBe('details(detailsSummary(one two, a b) detailsContent(paragraph)) mImage')
})

test('pasting within a line parts it, and leaves code of several lines a block', async () => {
  const { editor } = await openForTyping()
  const pasteWithin = (html: string) => {
    editor.chain().setContent('<p>xy</p>').setTextSelection(2).run()
    editor.view.pasteHTML(html)
    return outlineOf(editor)
  }
  expect(pasteWithin('a<br><br>b')).toBe('paragraph(xa) paragraph paragraph(by)')
  expect(pasteWithin('<pre>a</pre>')).toBe('paragraph(xay)')
  expect(pasteWithin('<pre>a\nb</pre>')).toBe('paragraph(x) codeBlock(a\nb) paragraph(y)')
  // What is copied when everything is selected.
  editor.chain().setContent('<p>a</p>').selectAll().run()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect(pasteWithin(dom.innerHTML)).toBe('paragraph(xay)')
})

test('of what a code editor copied, only several lines become code', async () => {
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

test('what is typed behind pasted code is none', async () => {
  const { editor } = await openForTyping()
  editor.view.focus()
  editor.view.pasteHTML('<code>a</code>')
  await userEvent.keyboard(' b')
  expect(editor.getHTML()).toBe('<p><code class="de-code">a</code> b</p>')
})

test('an embedded picture is on its way up', async () => {
  const { editor } = await openForTyping()
  const canvas = document.createElement('canvas')
  canvas.getContext('2d')!.fillRect(10, 10, 20, 20)
  editor.view.pasteHTML(`<p>a<img src="${canvas.toDataURL()}"></p>`)
  expect(outlineOf(editor)).toBe('paragraph(a) mImage')
  expect(editor.getJSON().content[1]!.attrs!.file).toMatchObject({ type: 'image/png' })
})

test('of cells that an office program copied with their picture, the text is pasted', async () => {
  const { editor } = await openForTyping()
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File(['x'], 'cells.png', { type: 'image/png' }))
  clipboardData.setData('text/html', '<style>td { color: black }</style><table><tr><td>1</td><td>2</td></tr></table>')
  editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(outlineOf(editor)).toBe('paragraph(1 2)')
})

test('a copied blank line is one for other programs, too', async () => {
  const { editor } = await openForTyping()
  editor.chain().setContent('<p>a</p><p></p><p>b</p>').selectAll().run()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect(dom.querySelectorAll('p')[1]!.innerHTML).toBe('<br>')
  editor.view.pasteHTML(dom.innerHTML)
  expect(outlineOf(editor)).toBe('paragraph(a) paragraph paragraph(b)')
})

test('emojis, mentions, pictures and chosen colours can be copied', async () => {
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
])('marked lines that are let go in %s stay together', async (_, place, expected) => {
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
