import Link from '@tiptap/extension-link'
import { toSafeHref } from '../links.ts'
import { MarkName } from '../model/names.ts'
import { autolink } from './autolink.ts'
import { pastedLinks } from './pastedLinks.ts'

/** A link. Text typed at its end isn't part of it. A link with an unsafe address is shown as plain text. */
export const mLink = Link.extend({
  name: MarkName.Link,
  inclusive: false,
  /** Keeps only the address of pasted links. */
  addAttributes: () => ({
    href: { default: null },
    target: { default: '_blank', parseHTML: () => '_blank' },
  }),
  renderHTML({ mark, HTMLAttributes }) {
    const href = toSafeHref(mark.attrs.href)
    return href ? ['a', { ...HTMLAttributes, ...this.options.HTMLAttributes, href }, 0] : ['span', 0]
  },
  /** Replaces Tiptap's rules for which text becomes a link. */
  addProseMirrorPlugins() {
    return [autolink(this.type), pastedLinks(this.type)]
  },
}).configure({
  isAllowedUri: address => toSafeHref(address) !== null,
  HTMLAttributes: { class: 'de-link', rel: 'noopener noreferrer nofollow' },
})
