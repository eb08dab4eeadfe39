import * as P from '#protocol'
import { uncapitalize } from '../util/text.ts'

export type LinkKind = P.Common.Link['is']
/** Kinds of links that consist of a username, which leads to a page on the service's host. */
export type ServiceKind = Exclude<LinkKind, 'Email' | 'Website'>
/** A link in the format of the link editor. */
export interface LinkData {
  kind: LinkKind
  value: string
}

const KINDS = Object.keys(P.Common.Link.TorvelKind).filter(name => Number.isNaN(Number(name))) as LinkKind[]

/** The links of a profile. A property for each kind returns the text of its link, or null. */
export interface ProfileLinkSet extends Readonly<Record<Uncapitalize<LinkKind>, string | null>> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the kinds of links
export class ProfileLinkSet {
  links = new Map<LinkKind, string>()
  constructor(record: { links?: P.Common.Links }) {
    if (record.links) this.assembleLinks(record.links)
  }
  getLinkData(links = this.links): LinkData[] {
    return Array.from(links, ([kind, value]) => ({ kind, value }))
  }
  update(links: P.Common.Links) {
    this.links.clear()
    this.assembleLinks(links)
  }
  /** Adds all links except for empty ones. */
  assembleLinks({ values }: P.Common.Links) {
    for (const link of values) if (link.value.value) this.links.set(link.is, link.value.value)
  }
  static linkDataToLinks(entries: Iterable<LinkData>) {
    const links = new P.Common.Links()
    for (const { kind, value } of entries) {
      if (kind === 'Website') links.add(P.Common.Link.Website(new P.Common.Url(value)))
      else if (kind === 'Email') links.add(P.Common.Link.Email(new P.Common.EmailAddress(value)))
      else if (KINDS.includes(kind)) links.add(P.Common.Link[kind](new P.Common.Username(value)))
    }
    return links
  }
}

for (const kind of KINDS)
  Object.defineProperty(ProfileLinkSet.prototype, uncapitalize(kind), {
    get(this: ProfileLinkSet) {
      return this.links.get(kind) ?? null
    },
  })
