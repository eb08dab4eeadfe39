import fc from 'fast-check'
import { expect, test } from 'vitest'
import type * as P from '#protocol'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { openForTyping } from '../testing.ts'

/** A line of text that may end in bold. A block is a line or a list. */
type Line = [text: string, bold: string]
type Block = Line | { items: Line[] }

const words = fc
  .array(fc.constantFrom('one', 'Zoë', '<b>', '&amp;', '2.', '-', '🎉', 'שלום!', '“so”'), {
    minLength: 1,
    maxLength: 3,
  })
  .map(list => list.join(' '))
const line = fc.tuple(words, fc.oneof(fc.constant(''), words))
const blank: Line = ['', '']
/** Documents without adjacent lists, and without blank lines at the start and end, since those aren't sent. */
const documents = fc
  .array(fc.record({ blanks: fc.nat(2), items: fc.array(line, { maxLength: 3 }), line }), {
    minLength: 1,
    maxLength: 4,
  })
  .map(parts =>
    parts.flatMap<Block>((part, i) => [
      ...Array<Line>(i ? part.blanks : 0).fill(blank),
      ...(part.items.length ? [{ items: part.items }] : []),
      part.line,
    ]),
  )

const toHTML = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
const write = ([text, bold]: Line) => toHTML(text) + (bold && ` <b>${toHTML(bold)}</b>`)
const isList = (block: Block) => 'items' in block
const writeList = ({ items }: { items: Line[] }) =>
  `<ul>\n${items.map(item => `<li style="color: #111">${write(item)}</li>`).join('\n')}\n</ul>`
/**
 * Returns a function that writes blocks as HTML, from the ways in which a program writes a line, a blank line and a
 * list.
 */
const each =
  (line: (html: string) => string, empty: string, list = writeList) =>
  (blocks: Block[]) =>
    blocks.map(block => (isList(block) ? list(block) : block[0] ? line(write(block)) : empty)).join('\n')

const officeItem = (item: Line) =>
  `<p class=MsoListParagraph style='mso-list:l0 level1 lfo1'><![if !supportLists]><span style='font-family:Symbol'><span
  style='mso-list:Ignore'>·<span style='font:7pt "Times New Roman"'>&nbsp;&nbsp; </span></span></span><![endif]>${write(item)}</p>`

const programs = {
  'a web page': each(html => `${html}<br>`, '<br>'),
  'a mail': each(html => `<div style="font-family: Arial; color: black">${html}</div>`, '<div><br></div>'),
  'a text document': (blocks: Block[]) =>
    `<html><head><style>p { margin: 0; color: #222 }</style></head><body><!--StartFragment-->${each(
      html => `<p class=MsoNormal><span lang=EN>${html}<o:p></o:p></span></p>`,
      '<p class=MsoNormal><o:p>&nbsp;</o:p></p>',
      ({ items }) => items.map(officeItem).join('\n'),
    )(blocks)}<!--EndFragment--></body></html>`,
  'a spreadsheet': (blocks: Block[]) => {
    const rows = blocks
      .flatMap(block => (isList(block) ? block.items : [block]))
      .map(([text, bold]) => `<tr>\n<td>${toHTML(text)}</td>\n<td><b>${toHTML(bold)}</b></td>\n</tr>`)
    return `<table>\n<tbody>${rows.join('\n')}</tbody></table>`
  },
  'another chat': (blocks: Block[]) =>
    blocks
      .map((block, i) => {
        if (isList(block)) return writeList(block)
        const next = blocks[i + 1]
        return `<span style="white-space: pre-wrap">${write(block)}</span>${next && !(block[0] && isList(next)) ? '<br>' : ''}`
      })
      .join(''),
}

const toLine = ([text, bold]: Line): P.Display.Element =>
  build.createBlock(
    text
      ? bold
        ? [build.createText(`${text} `), build.createBold([build.createText(bold)])]
        : [build.createText(text)]
      : [],
  )
const toElements = (block: Block) =>
  isList(block) ? [build.createUnorderedList(block.items.map(toLine))] : [toLine(block)]
/** Converts a list to lines, since spreadsheets have no lists. */
const toRows = (block: Block) => (isList(block) ? block.items.map(toLine) : [toLine(block)])

test.each(Object.entries(programs))('sends text from %s as it was pasted', async (program, copy) => {
  const { editor, handle } = await openForTyping()
  fc.assert(
    fc.property(documents, blocks => {
      editor.commands.clearContent()
      editor.view.pasteHTML(copy(blocks))
      expect(handle.save()).toEqual(build.createRoot(blocks.flatMap(program === 'a spreadsheet' ? toRows : toElements)))
    }),
    { numRuns: 50 },
  )
})
