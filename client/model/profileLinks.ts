import * as P from '#protocol'

type LinkKind = P.Common.Link['is']
/** A link as an editor takes it and gives it back. */
export interface LinkData {
  kind: LinkKind
  value: string
}

/** The texts behind the links of a profile, one for each kind. */
export class ProfileLinkSet {
  links = new Map<LinkKind, string>()
  constructor(record: { links?: P.Common.Links }) {
    if (record.links) this.assembleLinks(record.links)
  }
  get twitter() {
    return this.textOf('Twitter')
  }
  get facebook() {
    return this.textOf('Facebook')
  }
  get discord() {
    return this.textOf('Discord')
  }
  get instagram() {
    return this.textOf('Instagram')
  }
  get twitch() {
    return this.textOf('Twitch')
  }
  get tiktok() {
    return this.textOf('Tiktok')
  }
  get youtube() {
    return this.textOf('Youtube')
  }
  get website() {
    return this.textOf('Website')
  }
  get linkedIn() {
    return this.textOf('LinkedIn')
  }
  get email() {
    return this.textOf('Email')
  }
  textOf(kind: LinkKind) {
    return this.links.get(kind) ?? null
  }
  getLinkData(links = this.links): LinkData[] {
    return Array.from(links, ([kind, value]) => ({ kind, value }))
  }
  update(links: P.Common.Links) {
    this.links.clear()
    this.assembleLinks(links)
  }
  /** Empty texts are left out. */
  assembleLinks({ values }: P.Common.Links) {
    for (const link of values) if (link.value.value) this.links.set(link.is, link.value.value)
  }
  static linkDataToLinks(entries: Iterable<LinkData>) {
    const links = new P.Common.Links()
    for (const { kind, value } of entries) {
      if (kind === 'Website') links.add(P.Common.Link.Website(new P.Common.Url(value)))
      else if (kind === 'Email') links.add(P.Common.Link.Email(new P.Common.EmailAddress(value)))
      else if (kind in P.Common.Link) links.add(P.Common.Link[kind](new P.Common.Username(value)))
    }
    return links
  }
}
