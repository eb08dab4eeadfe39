import { combineTransactionSteps, getChangedRanges, getMarkRange } from '@tiptap/core'
import { isHistoryTransaction } from '@tiptap/pm/history'
import type { MarkType, Node } from '@tiptap/pm/model'
import { Plugin, type Transaction } from '@tiptap/pm/state'
import { normalizeAddress } from '../links.ts'
import { linkAddresses } from './linkAddresses.ts'

/** The link around a place, with its text. */
function linkAt(doc: Node, at: number, type: MarkType) {
  const range = getMarkRange(doc.resolve(at), type)
  if (!range) return null
  const href: string = doc.nodeAt(range.from)?.marks.find(mark => mark.type === type)?.attrs.href ?? ''
  return { ...range, href, text: doc.textBetween(range.from, range.to) }
}
type LinkInText = NonNullable<ReturnType<typeof linkAt>>
type ChangedRange = ReturnType<typeof getChangedRanges>[number]

/** Whether a change within a link corrected the address that is its text. */
function isCorrected(old: LinkInText, link: LinkInText, { oldRange, newRange }: ChangedRange) {
  if (old.text === link.text || old.href !== link.href || normalizeAddress(old.text) !== normalizeAddress(old.href))
    return false
  const isWithin = oldRange.from >= old.from && oldRange.to <= old.to && newRange.to <= link.to
  // Whoever replaces the whole text gives the link a name, and corrects nothing.
  return isWithin && (oldRange.from > old.from || oldRange.to < old.to)
}

const isPasted = (tr: Transaction) => ['paste', 'drop'].includes(tr.getMeta('uiEvent'))

/**
 * An address becomes a link once it was pasted, or something else is written behind it. Correcting the text of such a
 * link corrects where it leads.
 */
export const followingLinks = (type: MarkType) =>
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
