import { PasteRule } from '@tiptap/core'
import Link from '@tiptap/extension-link'
import { toSafeHref } from '../links.ts'
import { MarkName } from '../model/names.ts'
import { followingLinks } from './followingLinks.ts'

/** A link; text typed at its end does not belong to it. Where the address may not be opened, it is plain text. */
export const mLink = Link.extend({
  name: MarkName.Link,
  inclusive: false,
  /** Pasted links bring their address alone. */
  addAttributes: () => ({
    href: { default: null },
    target: { default: '_blank', parseHTML: () => '_blank' },
  }),
  renderHTML({ mark, HTMLAttributes }) {
    const href = toSafeHref(mark.attrs.href)
    return href ? ['a', { ...HTMLAttributes, ...this.options.HTMLAttributes, href }, 0] : ['span', 0]
  },
  /** Addresses in a pasted text become links, but not where a link came along. */
  addPasteRules() {
    const isLinked = ({ state, range }: Parameters<PasteRule['handler']>[0]) =>
      state.doc.rangeHasMark(range.from, range.to, this.type)
    return (this.parent?.() ?? []).map(
      ({ find, handler }) => new PasteRule({ find, handler: pasted => (isLinked(pasted) ? null : handler(pasted)) }),
    )
  },
  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), followingLinks(this.type)]
  },
}).configure({
  openOnClick: false,
  defaultProtocol: 'https',
  isAllowedUri: address => toSafeHref(address) !== null,
  HTMLAttributes: { class: 'de-link', rel: 'noopener noreferrer nofollow' },
})
