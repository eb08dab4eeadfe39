import type { LinkData, LinkKind, ServiceKind } from '#client/model/profileLinks.ts'
import { settings } from '#client/settings.ts'
import { LocatedError } from '#client/util/errors.ts'
import { t } from '#ui/kit/i18n/i18n.ts'

interface LinkKindData {
  icon: string
  /** Color of the icon while its field has the focus. */
  color: string
  /** Returns the path of a user's page on the service's host. Emails and websites have none. */
  path?: (name: string) => string
  /** Other hosts of the service. */
  otherHosts?: string[]
  /** Whether usernames of the service start with "@". */
  at?: boolean
}

/** Kinds of profile links, in the order in which they are saved. */
export const LINK_KINDS: Record<LinkKind, LinkKindData> & Record<ServiceKind, { path: object }> = {
  Discord: { icon: 'fa-brands fa-discord', color: '#5865f2', path: name => `/users/${name}` },
  Email: { icon: 'envelope', color: 'var(--ui-muted)' },
  Facebook: { icon: 'fa-brands fa-facebook', color: '#1877f2', path: name => `/${name}` },
  Instagram: { icon: 'fa-brands fa-instagram', color: '#c32aa3', path: name => `/${name}`, at: true },
  LinkedIn: { icon: 'fa-brands fa-linkedin', color: '#0a66c2', path: name => `/in/${name}` },
  Tiktok: { icon: 'fa-brands fa-tiktok', color: '#010101', path: name => `/@${name}`, at: true },
  Twitch: { icon: 'fa-brands fa-twitch', color: '#9146ff', path: name => `/${name}` },
  Twitter: {
    icon: 'fa-brands fa-x-twitter',
    color: '#1da1f2',
    path: name => `/${name}`,
    otherHosts: ['twitter.com'],
    at: true,
  },
  Website: { icon: 'link', color: 'var(--ui-muted)' },
  Youtube: { icon: 'fa-brands fa-youtube', color: 'red', path: name => `/@${name}`, at: true },
}
export const ALL_LINK_KINDS = Object.keys(LINK_KINDS) as LinkKind[]

export function linkKind(kind: LinkKind) {
  const found = LINK_KINDS[kind]
  if (!found) throw new LocatedError('linkKind', `Unhandled link type: [${kind}]`)
  return found
}
const textOf = (kind: LinkKind, part: 'label' | 'placeholder') =>
  t(`modules.links.social.${kind.toLowerCase() as Lowercase<LinkKind>}.${part}`)
export const linkLabel = (kind: LinkKind) => textOf(kind, 'label')
export const linkPlaceholder = (kind: LinkKind) => textOf(kind, 'placeholder')

/** Matches a URL scheme. Digits after the colon would be a port, so the text would start with a host. */
const SCHEME = /^([a-z][a-z\d+.-]*):(?!\d)/i

function websiteAddress(text: string) {
  const scheme = SCHEME.exec(text)?.[1]?.toLowerCase()
  if (!scheme) return `https://${text}`
  return ['http', 'https'].includes(scheme) ? text : null
}

/** Returns the URL of a link; null if it's neither a web page nor an email address. */
export function linkAddress({ kind, value }: LinkData) {
  if (kind === 'Email') return `mailto:${value}`
  if (kind === 'Website') return websiteAddress(value)
  const { path } = linkKind(kind)
  return `https://${settings.linkHosts[kind]}${path!(value)}`
}
