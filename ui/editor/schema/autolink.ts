import { combineTransactionSteps, getChangedRanges, getMarkRange } from '@tiptap/core'
import { isHistoryTransaction } from '@tiptap/pm/history'
import type { MarkType, Node } from '@tiptap/pm/model'
import { Plugin, type Transaction } from '@tiptap/pm/state'
import { normalizeAddress } from '../links.ts'
import { linkAddresses } from './linkAddresses.ts'

/** Returns the link at a position, with its range and text. */
function linkAt(doc: Node, at: number, type: MarkType) {
  const range = getMarkRange(doc.resolve(at), type)
  if (!range) return null
  const href: string = doc.nodeAt(range.from)?.marks.find(mark => mark.type === type)?.attrs.href ?? ''
  return { ...range, href, text: doc.textBetween(range.from, range.to) }
}
type LinkInText = NonNullable<ReturnType<typeof linkAt>>
type ChangedRange = ReturnType<typeof getChangedRanges>[number]

/** Whether a change within a link corrected its text, which was the same as its address. */
function isCorrected(old: LinkInText, link: LinkInText, { oldRange, newRange }: ChangedRange) {
  if (old.text === link.text || old.href !== link.href || normalizeAddress(old.text) !== normalizeAddress(old.href))
    return false
  const isWithin = oldRange.from >= old.from && oldRange.to <= old.to && newRange.to <= link.to
  // Replacing the whole text renames the link, and doesn't correct its address.
  return isWithin && (oldRange.from > old.from || oldRange.to < old.to)
}

const isPasted = (tr: Transaction) => ['paste', 'drop'].includes(tr.getMeta('uiEvent'))

/**
 * Converts an address to a link when it is pasted, or when the user types something after it. When the text of such a
 * link is corrected, its address changes as well.
 */
export const autolink = (type: MarkType) =>
  new Plugin({
    appendTransaction(transactions, before, { doc, selection, tr }) {
      if (!transactions.some(({ docChanged }) => docChanged) || transactions.some(isHistoryTransaction)) return null
      const caret = transactions.some(isPasted) ? undefined : selection.head
      for (const range of getChangedRanges(combineTransactionSteps(before.doc, [...transactions]))) {
        const { oldRange, newRange } = range
        const [old, link] = [linkAt(before.doc, oldRange.from, type), linkAt(doc, newRange.from, type)]
        if (old && link && isCorrected(old, link, range))
          linkAddresses(tr.removeMark(link.from, link.to, type), link.from, link.to)
        linkAddresses(tr, newRange.from, newRange.to, caret)
      }
      return tr.docChanged ? tr : null
    },
  })
