import { tokenize } from 'linkifyjs'
import isURL from 'validator/es/lib/isURL.js'
import { addressOn, settings } from '#client/settings.ts'

/** Whether a text reads as a web address, with or without `https://` before it. */
export const isWebAddress = (text: string) => isURL(text)

/** A scheme, and not the host before a port. */
const SCHEME = /^[a-z][a-z\d+.-]*:(?!\d+(?:[/?#]|$))/i
const LINKED = new Set(['http:', 'https:', 'mailto:'])

/** With `https://` the name in it would be sent to the host. */
const MAIL_ADDRESS = /^[^\s/?#:@]+@[^\s/?#:@]+$/

/** Puts `https://` before an address that has no scheme, and `mailto:` before that of a mailbox. */
export function normalizeAddress(text: string) {
  const address = text.trim()
  const scheme = SCHEME.exec(address)?.[0]
  if (scheme) return scheme.toLowerCase() + address.slice(scheme.length)
  if (MAIL_ADDRESS.test(address)) return `mailto:${address}`
  return `https://${address.replace(/^\/\//, '')}`
}

function parse(address: string) {
  try {
    return new URL(address)
  } catch {
    return null
  }
}

/** What a link from other people may open, or null: then it is shown as plain text. */
export function toSafeHref(stored: string | null | undefined) {
  if (!stored?.trim() || /^\s*\/(?!\/)/.test(stored)) return null
  const address = normalizeAddress(stored)
  return LINKED.has(parse(address)?.protocol ?? '') ? address : null
}

/** The address in a word, as it is found while somebody types; only punctuation may stand around it. */
export function findAddress(word: string) {
  const tokens = tokenize(word).map(token => token.toObject('https'))
  const found = tokens.filter(({ isLink }) => isLink)
  const [address] = found
  const isAlone = found.length === 1 && tokens.every(({ isLink, value }) => isLink || /^[\p{P}\p{S}]+$/u.test(value))
  return isAlone && /[.:]/.test(address!.value) && toSafeHref(address!.href) ? address! : null
}

/** Endings that are kept for examples. */
const EXAMPLES = /\.(?:example|test)$/i

/** Where a link seems to lead: a host or a mailbox. Null for a text that names none, such as "Node.js". */
function targetOf(text: string) {
  const url = isWebAddress(text) ? parse(normalizeAddress(text)) : null
  if (!url) return null
  const host = url.host.replace(/^www\./, '')
  const exists = findAddress(text) || EXAMPLES.test(url.hostname)
  return exists ? host || url.pathname.toLowerCase() : null
}

/** Whether a whole line is an address, and not just a name with a full stop in it. */
export const isAddress = (line: string) => targetOf(line) !== null

/** Whether a link's text names another place than the one to which it leads. */
export function isDisguised(text: string, href: string | null | undefined) {
  const named = targetOf(text.trim())
  const url = parse(normalizeAddress(href ?? ''))
  return named !== null && named !== (url?.host.replace(/^www\./, '') || url?.pathname.toLowerCase())
}

/** From where everybody can load a picture: any secure address, and the product's own hosts wherever they are. */
export function toSafePictureAddress(stored: string | null | undefined) {
  const url = parse(stored ?? '')
  if (!url) return null
  const own = [settings.assetHost, settings.gifHost].map(host => parse(addressOn(host, '/'))?.origin)
  return url.protocol === 'https:' || (url.protocol === 'http:' && own.includes(url.origin)) ? url.href : null
}
