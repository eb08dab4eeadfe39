import fc from 'fast-check'
import { expect, test } from 'vitest'
import { linesOf, trimDoc } from '../model/document.ts'
import { linkAddresses } from '../schema/linkAddresses.ts'
import { openForTyping } from '../testing.ts'
import { openDocument } from './openDocument.ts'

type HTML = fc.Arbitrary<string>
const join = (part: HTML, maxLength = 3, between = '') =>
  fc.array(part, { minLength: 1, maxLength }).map(parts => parts.join(between))
const within = (part: HTML, ...tags: string[]): HTML =>
  fc.tuple(fc.constantFrom(...tags), part).map(([tag, html]) => `<${tag}>${html}</${tag.split(' ')[0]}>`)

const word = fc.constantFrom(
  'one',
  'two ',
  ' three',
  'a.com/b',
  'https://c.example.',
  'Node.js',
  'שלום!',
  '&lt;b&gt;',
  '4. ',
)
const formatted = within(join(word, 2), 'b', 'i', 'u', 's', 'sub', 'code', 'spoiler')
/** No text names another site, since the link would then be pointed to that site. */
const link = within(fc.constantFrom('here ', 'a.com ', '<b>Node.js</b> '), 'a href="https://a.com/b?c"')
const line = join(fc.oneof(word, formatted, link, within(formatted, 'em', 'strong', 'span style="color: red"')))
const broken = join(line, 3, '<br>')
const items = within(join(within(line, 'li')), 'ul', 'ol')
const cell = within(fc.oneof(line, fc.constant('')), 'td', 'th')

/** HTML as users copy it. There are no list items with several paragraphs, since those aren't preserved. */
const sources: Record<string, HTML> = {
  'a web page': fc.oneof(
    within(broken, 'p', 'h1', 'h3', 'pre', 'figcaption'),
    within(within(broken, 'p', 'div'), 'blockquote', 'section'),
    within(
      join(
        fc.oneof(
          within(line, 'li'),
          fc.tuple(line, items).map(([text, list]) => `<li>${text}${list}</li>`),
        ),
      ),
      'ul',
    ),
    fc.constant('<img src="https://a.example/b.png">'),
    fc.tuple(line, broken).map(([a, b]) => `<details><summary>${a}</summary><p>${b}</p></details>`),
  ),
  'a mail': fc.oneof(
    within(broken, 'div', 'div dir="ltr"', 'blockquote type="cite"'),
    fc.constantFrom('<div><br></div>', '<br>', '<p>&nbsp;</p>'),
    within(within(within(within(broken, 'p', 'div'), 'td'), 'tr'), 'table'),
  ),
  'a text document': fc.oneof(
    within(within(line, 'span style="font-family: Calibri"'), 'p class="MsoNormal"', 'h2'),
    within(join(within(within(line, 'p'), 'li')), 'ol start="3"', 'ul'),
  ),
  'a spreadsheet': within(join(within(join(cell), 'tr')), 'table'),
  'another chat': fc.oneof(
    within(broken, 'span style="white-space: pre-wrap"', 'div'),
    fc.constantFrom('<span data-emoji-name="🎉">🎉</span>', '<span data-emoji-id="4">🎉</span>'),
    within(fc.constant('a\n\n  b'), 'pre'),
  ),
}

test.each(Object.entries(sources))('preserves text pasted from %s when it is saved and reopened', async (_, html) => {
  const { editor, handle } = await openForTyping()
  const { schema } = editor
  fc.assert(
    fc.property(join(html, 4), pasted => {
      editor.commands.clearContent()
      editor.view.pasteHTML(pasted)
      const written = schema.nodeFromJSON(trimDoc(linkAddresses(editor.state.tr).doc.toJSON()))
      const read = schema.nodeFromJSON(openDocument(handle.save()))
      if (!written.childCount) return
      expect(linesOf(read.content)).toBe(linesOf(written.content))
      expect(read.toJSON()).toEqual(written.toJSON())
    }),
    { numRuns: 100 },
  )
})
