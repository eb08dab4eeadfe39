import { combineTransactionSteps, getChangedRanges, getMarkRange } from '@tiptap/core'
import type { MarkType, Node } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { findAddress, normalizeAddress } from '../links.ts'

/** The link around a place, with its text. */
function linkAt(doc: Node, at: number, type: MarkType) {
  const range = getMarkRange(doc.resolve(at), type)
  if (!range) return null
  const mark = doc.nodeAt(range.from)?.marks.find(mark => mark.type === type)
  return { ...range, mark, text: doc.textBetween(range.from, range.to) }
}

/** Where a link's text is its address, correcting the text corrects the address. */
export const followingLinks = (type: MarkType) =>
  new Plugin({
    appendTransaction(transactions, before, { doc, tr }) {
      if (!transactions.some(({ docChanged }) => docChanged)) return null
      for (const { oldRange, newRange } of getChangedRanges(combineTransactionSteps(before.doc, [...transactions]))) {
        const [old, link] = [linkAt(before.doc, oldRange.from, type), linkAt(doc, newRange.from, type)]
        if (!old || !link || old.text === link.text || old.mark?.attrs.href !== link.mark?.attrs.href) continue
        // Whoever writes another text in its place names the link.
        const isWithin = oldRange.from >= old.from && oldRange.to <= old.to && newRange.to <= link.to
        if (!isWithin || (oldRange.from === old.from && oldRange.to === old.to)) continue
        if (normalizeAddress(old.text) !== normalizeAddress(old.mark?.attrs.href ?? '')) continue
        const address = findAddress(link.text)
        tr.removeMark(link.from, link.to, type)
        if (address?.value === link.text) tr.addMark(link.from, link.to, type.create({ href: address.href }))
      }
      return tr.docChanged ? tr : null
    },
  })
