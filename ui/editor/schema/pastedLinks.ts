import type { MarkType, Slice } from '@tiptap/pm/model'
import { type EditorState, Plugin, TextSelection } from '@tiptap/pm/state'
import { findAddress } from '../links.ts'
import { MarkName } from '../model/names.ts'
import { addressesIn } from './linkAddresses.ts'

/** Returns the address of pasted content that consists only of an address, or null. */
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

/** Returns the selected text if it can become the text of a link: within one line, and neither code nor an address. */
function selectedName({ doc, selection }: EditorState, type: MarkType) {
  const name = TextSelection.between(selection.$from, selection.$to)
  const { $from, $to, from, to } = name
  if (!$from.sameParent($to) || !$from.parent.type.allowsMarkType(type) || !doc.textBetween(from, to).trim())
    return null
  const holdsAddress = addressesIn(doc, from, to).some(address => address.from < to && address.to > from)
  return holdsAddress || doc.rangeHasMark(from, to, doc.type.schema.marks[MarkName.Code]!) ? null : name
}

/** Links the selected text when an address is pasted over it. A selected address is replaced instead. */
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
