import Link from '@tiptap/extension-link'
import { toSafeHref } from '../links.ts'
import { MarkName } from '../model/names.ts'
import { followingLinks } from './followingLinks.ts'
import { pastedLinks } from './pastedLinks.ts'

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
  /** The toolkit has rules of its own for what becomes a link. */
  addProseMirrorPlugins() {
    return [followingLinks(this.type), pastedLinks(this.type)]
  },
}).configure({
  isAllowedUri: address => toSafeHref(address) !== null,
  HTMLAttributes: { class: 'de-link', rel: 'noopener noreferrer nofollow' },
})
