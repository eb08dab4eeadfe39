import type { MarkType, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, TextSelection } from '@tiptap/pm/state'
import { findAddress } from '../links.ts'
import { MarkName } from '../model/names.ts'
import { addressesIn } from './linkAddresses.ts'

/** Where a pasted text leads that is nothing but an address. */
function readAddress({ content }: Slice, type: MarkType): string | null {
  const text = content.textBetween(0, content.size, '\n', ' ').trim()
  const address = findAddress(text)
  if (address?.value !== text) return null
  let own: string | null = null
  content.descendants(({ marks }) => {
    own ??= marks.find(mark => mark.type === type)?.attrs.href ?? null
  })
  return own ?? address.href
}

/** The selected words, when they can name a link: in one line, and neither code nor an address themselves. */
function selectedName({ doc, selection }: EditorState, type: MarkType) {
  const name = TextSelection.between(selection.$from, selection.$to)
  const { $from, $to, from, to } = name
  if (!$from.sameParent($to) || !$from.parent.type.allowsMarkType(type) || !doc.textBetween(from, to).trim())
    return null
  const holdsAddress = addressesIn(doc, from, to).some(address => address.from < to && address.to > from)
  return holdsAddress || doc.rangeHasMark(from, to, doc.type.schema.marks[MarkName.Code]!) ? null : name
}

/** Pasted over words, an address is where they lead. Over another address, it takes its place. */
export const pastedLinks = (type: MarkType) =>
  new Plugin({
    props: {
      handlePaste({ state, dispatch }, _event, slice) {
        const name = selectedName(state, type)
        const href = name && readAddress(slice, type)
        if (!href) return false
        const tr = state.tr.addMark(name.from, name.to, type.create({ href }))
        dispatch(tr.setSelection(TextSelection.create(tr.doc, name.to)).scrollIntoView())
        return true
      },
    },
  })
