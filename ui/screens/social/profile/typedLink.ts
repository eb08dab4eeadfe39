import type { LinkKind, ServiceKind } from '#client/model/profileLinks.ts'
import { settings } from '#client/settings.ts'
import { isEmailAddress } from '../../shared/emailAddress.ts'
import { LINK_KINDS, linkAddress } from './linkKinds.ts'

/** A host with what follows it, without the parameters that pages add to their own address. */
const ADDRESS = /^(?:https?:)?(?:\/\/)?([^/?#\s]+)(\/(?:profile\.php\?id=\d+|[^?#]*))/i

/** The name in the address of somebody's page at a service; empty for any other text. */
function nameInAddress(kind: ServiceKind, text: string) {
  const [, host = '', path = ''] = ADDRESS.exec(text) ?? []
  const { path: pathOf, otherHosts = [] } = LINK_KINDS[kind]
  const isThere = [settings.linkHosts[kind], ...otherHosts].some(known =>
    `.${host.toLowerCase()}`.endsWith(`.${known.replace(/^www\./, '')}`),
  )
  const start = pathOf('')
  return isThere && path.startsWith(start) ? path.slice(start.length).replace(/\/+$/, '') : ''
}

/** What is stored of a text that was typed or pasted: of "@name" and of the address of a page, the name alone. */
export function tidyLink(kind: LinkKind, typed: string) {
  const text = typed.trim()
  if (kind === 'Website') return text
  if (kind === 'Email') return text.replace(/^mailto:/i, '')
  return (nameInAddress(kind, text) || text).replace(/^@/, '')
}

/** What browsers can open, and not only on the machine on which it was typed. */
function isPage(address: string | null) {
  if (!address || !URL.canParse(address)) return false
  const { hostname, username } = new URL(address)
  return /[^.]\.[^.]/.test(hostname) && !username
}
/** An address, or a part of one: of another service, or of something else than somebody's page. */
const NO_NAME = /^\w+:\/\/|^\/|^[^/]*\.[^/]*\//

/** Why a link would never open. */
export function describeLinkError(kind: LinkKind, value: string) {
  if (!value) return null
  if (kind === 'Website') return isPage(linkAddress({ kind, value })) ? null : 'This does not appear to be a valid URL.'
  if (kind === 'Email') return isEmailAddress(value) ? null : 'This does not appear to be a valid email address.'
  // Old names at Discord have blanks.
  const isName = !NO_NAME.test(value) && (kind === 'Discord' || !/\s/.test(value))
  return isName ? null : 'This does not appear to be a valid username.'
}
