import { DOMParser as DocumentParser, DOMSerializer, type Schema } from '@tiptap/pm/model'
import { NodeName } from '../model/names.ts'
import { readPicture } from '../schema/pictures.ts'
import { isBlock, layBlocks, LINES } from './blocks.ts'
import { mendLists } from './lists.ts'

/** What an editor of this kind copied is in order, unless it knows more than ours. Its blank lines hold a break. */
const isInOrder = (html: string) =>
  html.includes('data-pm-slice') && !/<(?:br(?!><\/p>)|table)\b|<ol[^>]* start=/i.test(html)

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html')

/** Whether there are words in it, and not just a picture. */
export function holdsText(html: string) {
  const { body } = parse(html)
  for (const hidden of body.querySelectorAll('script, style, title')) hidden.remove()
  return body.textContent.trim() !== ''
}

const EMOJI = /^(?:\p{Extended_Pictographic}|\p{Regional_Indicator}{2}|[\d#*]\uFE0F?\u20E3)[^\s\p{L}]*$/u

/** Whether it has pictures that can't come with it, such as those that only another program can open. */
export const lacksPictures = (html: string) =>
  [...parse(html).images].some(
    picture => !EMOJI.test(picture.alt) && !picture.src.startsWith('data:') && !readPicture(picture),
  )

/** Mails count who opens them by a picture of one pixel, which would be asked for by everybody who reads the message. */
const COUNTER = ':is([width="0"], [width="1"]):is([height="0"], [height="1"])'

/** Other chats draw their emojis as pictures. */
function mendPictures(body: HTMLElement) {
  for (const picture of body.querySelectorAll('img'))
    if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt)
    else if (!readPicture(picture) || picture.matches(COUNTER)) picture.remove()
}

const KEEPS_BLANKS = /white-space(?:-collapse)?:\s*(?:pre|break-spaces)/i

/** In some pages, a line ends where the text itself does so. */
function mendLineEnds(body: HTMLElement) {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  const broken: Text[] = []
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    const styled = text.parentElement!.closest('pre, [style*="white-space"]')
    if (!styled || styled.matches('pre') || !KEEPS_BLANKS.test(styled.getAttribute('style')!)) continue
    const isInLine =
      text.data.trim() || ![text.previousSibling, text.nextSibling].some(beside => beside && isBlock(beside))
    if (isInLine) broken.push(text)
  }
  for (const text of broken) {
    const lines = text.data.split(/\r\n?|\n/).map(line => {
      const kept = body.ownerDocument.createElement('span')
      kept.style.whiteSpace = 'pre-wrap'
      kept.append(line)
      return kept
    })
    text.replaceWith(...lines.flatMap((line, i) => (i ? [body.ownerDocument.createElement('br'), line] : [line])))
  }
}

/** Marks each line that keeps all its blanks. */
function markKeptBlanks(body: HTMLElement) {
  for (const line of body.querySelectorAll<HTMLElement>(LINES)) {
    const texts = line.ownerDocument.createTreeWalker(line, NodeFilter.SHOW_TEXT)
    let keepsAll = true
    while (keepsAll && texts.nextNode()) keepsAll = texts.currentNode.parentElement!.style.whiteSpace === 'pre-wrap'
    if (keepsAll) line.style.whiteSpace = 'pre-wrap'
  }
}

/** The toolkit's parser would cut off the blanks at the end of such a line. */
export function parserOfPasted(schema: Schema) {
  const { rules } = DocumentParser.fromSchema(schema)
  const lines = rules.flatMap(rule =>
    rule.tag && LINES.split(', ').includes(rule.tag)
      ? { ...rule, tag: `${rule.tag}[style*="pre-wrap"]`, preserveWhitespace: true as const }
      : [],
  )
  return new DocumentParser(schema, [...lines, ...rules])
}

/** Other programs would show nothing of a line without a break. */
export function serializerOfCopied(schema: Schema) {
  const { nodes, marks } = DOMSerializer.fromSchema(schema)
  const line = nodes[NodeName.Paragraph]!
  const paragraph: typeof line = node => (node.childCount ? line(node) : ['p', ['br']])
  return new DOMSerializer({ ...nodes, [NodeName.Paragraph]: paragraph }, marks)
}

/** Makes of what any program copied the lines, lists and pictures that a message can hold. */
export function mendPastedHTML(html: string) {
  if (isInOrder(html)) return html
  const { body, head } = parse(html)
  // The formats of some office programs are in their style sheet.
  const styles = [...head.querySelectorAll('style'), ...body.querySelectorAll('style')]
  for (const extra of body.querySelectorAll('script, style, title, .Apple-interchange-newline')) extra.remove()
  for (const copied of body.querySelectorAll('[data-pm-slice]')) copied.removeAttribute('data-pm-slice')
  mendPictures(body)
  mendLists(body)
  mendLineEnds(body)
  layBlocks(body)
  markKeptBlanks(body)
  return styles.map(({ outerHTML }) => outerHTML).join('') + body.innerHTML
}
