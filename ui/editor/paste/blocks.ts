/** What begins a line of its own in a page. */
const BLOCKS = `address, article, aside, blockquote, caption, center, dd, details, dialog, div, dl, dt, fieldset, figcaption,
  figure, footer, form, h1, h2, h3, h4, h5, h6, header, hr, img, li, main, nav, ol, p, pre, section, summary, table, tbody,
  td, tfoot, th, thead, tr, ul`
/** Blocks that hold nothing but a line. */
export const LINES = 'p, h1, h2, h3, h4, h5, h6, summary'
/**
 * Blocks that mean something in a message, or are needed until their row is done. The others give way to what they
 * hold.
 */
const KEPT = `${LINES}, blockquote, details, [data-type=detailsContent], img, li, ol, pre, td, th, ul`
const EMPTY_BUT_SHOWN = 'br, img, [data-emoji-id], [data-emoji-name], [data-group-id], [data-type=mention]'

export const isBlock = (node: Node): node is HTMLElement =>
  node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)
const isBlank = (node: Element) => !node.textContent.trim() && !node.querySelector(EMPTY_BUT_SHOWN)
/** A hard blank takes room, where others between two blocks are nothing. */
const isNothing = (node: Element) => isBlank(node) && !node.textContent.includes('\u00A0')

/** A line for each break. One that ends a block begins no further line. */
function splitAtBreaks(line: HTMLElement) {
  const breaks = line.querySelectorAll('br')
  for (const end of breaks) {
    const range = line.ownerDocument.createRange()
    range.setStart(line, 0)
    range.setEndBefore(end)
    const before = line.cloneNode() as HTMLElement
    before.append(range.extractContents())
    if (isBlank(before)) before.replaceChildren()
    line.before(before)
    end.remove()
  }
  // Where a selection ends at the beginning of a heading, the browser copies that without its text.
  if (isNothing(line) && (breaks.length || line.matches('h1, h2, h3, h4, h5, h6'))) line.remove()
  else if (isBlank(line)) line.replaceChildren()
}

function layCode(code: Element) {
  for (const end of code.querySelectorAll('br')) end.replaceWith('\n')
  for (const line of code.querySelectorAll(BLOCKS)) if (line.previousSibling) line.before('\n')
}

/** There are no tables: a row is a line. Where a cell holds more, as in mails that are laid out by tables, it keeps its lines. */
function layRow(row: Element) {
  const cells = [...row.children].filter(cell => !isBlank(cell))
  if (!cells.every(({ children: [first, ...others] }) => first?.matches('p') && !others.length)) {
    row.replaceChildren(...cells.flatMap(cell => [...cell.childNodes]))
    return
  }
  const line = row.ownerDocument.createElement('p')
  for (const cell of cells) line.append(...(line.hasChildNodes() ? [' '] : []), ...cell.firstChild!.childNodes)
  row.replaceChildren(line)
}

function layBlock(block: HTMLElement) {
  const { tagName } = block
  if (tagName === 'PRE') layCode(block)
  else if (tagName === 'SUMMARY') for (const end of block.querySelectorAll('br')) end.replaceWith(' ')
  else if (!block.matches(LINES)) layBlocks(block)
  else if ([...block.childNodes].some(isBlock)) {
    layBlocks(block, tagName)
    block.replaceWith(...block.childNodes)
  } else splitAtBreaks(block)

  if (tagName === 'TR') layRow(block)
  if (block.matches(BLOCKS) && !block.matches(KEPT)) block.replaceWith(...block.childNodes)
}

/** Leaves only the blocks that a message knows, with every line in one of its own. */
export function layBlocks(parent: HTMLElement, lineTag = 'p') {
  const lines: HTMLElement[] = []
  let line: HTMLElement | null = null
  for (const node of [...parent.childNodes])
    if (isBlock(node)) {
      line = null
      layBlock(node)
    } else {
      if (!line) {
        line = parent.ownerDocument.createElement(lineTag)
        node.before(line)
        lines.push(line)
      }
      line.append(node)
    }
  for (const loose of lines)
    if (isNothing(loose)) loose.remove()
    else splitAtBreaks(loose)
}
