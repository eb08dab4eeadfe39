import Link from '@tiptap/extension-link'
import { toSafeHref } from '../links.ts'
import { MarkName } from '../model/names.ts'

/** A link; text typed at its end does not belong to it. An address that may not be opened gets no `href`. */
export const mLink = Link.extend({
  name: MarkName.Link,
  inclusive: false,
  renderHTML({ mark, HTMLAttributes }) {
    const rendered = { ...this.options.HTMLAttributes, ...HTMLAttributes, href: toSafeHref(mark.attrs.href) }
    return ['a', rendered, 0]
  },
}).configure({
  openOnClick: false,
  protocols: ['https'],
  isAllowedUri: address => toSafeHref(address) !== null,
  HTMLAttributes: { class: 'de-link', rel: 'noopener noreferrer nofollow' },
})
