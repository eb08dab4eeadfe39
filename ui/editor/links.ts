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

/** From where pictures are loaded: any secure address, and the product's own hosts wherever they are. */
export function toSafePictureAddress(stored: string | null | undefined) {
  const url = parse(stored ?? '')
  if (!url) return null
  const own = [settings.assetHost, settings.gifHost].map(host => parse(addressOn(host, '/'))?.origin)
  return url.protocol === 'https:' || own.includes(url.origin) ? url.href : null
}
