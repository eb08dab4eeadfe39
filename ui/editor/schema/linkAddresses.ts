import type { Node } from '@tiptap/pm/model'
import type { Transform } from '@tiptap/pm/transform'
import { findAddresses } from '../links.ts'
import { startsWithCJK } from '../model/cjk.ts'
import { MarkName } from '../model/names.ts'

/** Returns the addresses between two positions, except in the word at the caret, which may be incomplete. */
export function addressesIn(doc: Node, from: number, to: number, caret = -1) {
  const found: { from: number; to: number; href: string }[] = []
  doc.nodesBetween(from, to, (block, at) => {
    if (!block.isTextblock) return true
    const text = block.textBetween(0, block.content.size, '', ' ')
    for (const { 0: word, index } of text.matchAll(/\S+/g)) {
      const start = at + 1 + index
      const end = start + word.length
      if (end < from || start > to || (caret >= start && caret <= end)) continue
      for (const address of findAddresses(word))
        found.push({ from: start + address.start, to: start + address.end, href: address.href })
    }
    return false
  })
  return found
}

/** Whether a whole range is in one link. Words of a script without spaces may follow the link. */
function isLinked(doc: Node, from: number, to: number) {
  const hrefs = new Set<string | undefined>()
  doc.nodesBetween(from, to, ({ text, marks }) => {
    if (text && !(hrefs.size && startsWithCJK(text)))
      hrefs.add(marks.find(({ type }) => type.name === MarkName.Link)?.attrs.href)
  })
  return hrefs.size === 1 && !hrefs.has(undefined)
}

/** Converts addresses to links, except in code and in links that contain the whole address. */
export function linkAddresses<T extends Transform>(tr: T, from = 0, to = tr.doc.content.size, caret?: number) {
  const { [MarkName.Link]: link, [MarkName.Code]: code } = tr.doc.type.schema.marks
  for (const address of addressesIn(tr.doc, from, to, caret))
    if (!isLinked(tr.doc, address.from, address.to) && !tr.doc.rangeHasMark(address.from, address.to, code!))
      tr.addMark(address.from, address.to, link!.create({ href: address.href }))
  return tr
}
