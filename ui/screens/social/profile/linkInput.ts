import type { LinkKind, ServiceKind } from '#client/model/profileLinks.ts'
import { settings } from '#client/settings.ts'
import { isEmailAddress } from '../../shared/emailAddress.ts'
import { LINK_KINDS, linkAddress } from './linkKinds.ts'

/** Matches the host and path of a URL. Leaves out the query, except for the ID of a Facebook profile. */
const ADDRESS = /^(?:https?:)?(?:\/\/)?([^/?#\s]+)(\/(?:profile\.php\?id=\d+|[^?#]*))/i

/** Returns the username from the URL of a user's page on a service; empty for any other text. */
function nameInAddress(kind: ServiceKind, text: string) {
  const [, host = '', path = ''] = ADDRESS.exec(text) ?? []
  const { path: pathOf, otherHosts = [] } = LINK_KINDS[kind]
  const isThere = [settings.linkHosts[kind], ...otherHosts].some(known =>
    `.${host.toLowerCase()}`.endsWith(`.${known.replace(/^www\./, '')}`),
  )
  const start = pathOf('')
  return isThere && path.startsWith(start) ? path.slice(start.length).replace(/\/+$/, '') : ''
}

/**
 * Returns the value to store for a typed or pasted text. For "@name" and for the URL of a user's page, that's the
 * username.
 */
export function normalizeLink(kind: LinkKind, typed: string) {
  const text = typed.trim()
  if (kind === 'Website') return text
  if (kind === 'Email') return text.replace(/^mailto:/i, '')
  return (nameInAddress(kind, text) || text).replace(/^@/, '')
}

/** Whether an address is a URL that works on any device, not only in a local network. */
function isPage(address: string | null) {
  if (!address || !URL.canParse(address)) return false
  const { hostname, username } = new URL(address)
  return /[^.]\.[^.]/.test(hostname) && !username
}
/**
 * Matches URLs and parts of them, which aren't usernames: those of other services, or of pages that aren't a user's.
 */
const NO_NAME = /^\w+:\/\/|^\/|^[^/]*\.[^/]*\//

/** Returns the error message for an invalid link, or null if it's valid. */
export function describeLinkError(kind: LinkKind, value: string) {
  if (!value) return null
  if (kind === 'Website') return isPage(linkAddress({ kind, value })) ? null : 'This does not appear to be a valid URL.'
  if (kind === 'Email') return isEmailAddress(value) ? null : 'This does not appear to be a valid email address.'
  // Old Discord usernames can contain spaces.
  const isName = !NO_NAME.test(value) && (kind === 'Discord' || !/\s/.test(value))
  return isName ? null : 'This does not appear to be a valid username.'
}
