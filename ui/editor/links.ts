import { tokenize } from 'linkifyjs'
import isURL from 'validator/es/lib/isURL.js'
import { settings, urlOnHost } from '#client/settings.ts'
import { filterMap } from '#client/util/lists.ts'
import { CJK_RANGES } from './model/cjk.ts'

/** Whether a text is a valid web address, with or without `https://` before it. */
export const isWebAddress = (text: string) => isURL(text)

/** Matches a URL scheme, but not a host before a port. */
const SCHEME = /^[a-z][a-z\d+.-]*:(?!\d+(?:[/?#]|$))/i
const SAFE_PROTOCOLS = new Set(['http:', 'https:', 'mailto:'])

/** Matches an email address. With `https://` before it, the name in it would be sent to the host. */
const MAIL_ADDRESS = /^[^\s/?#:@]+@[^\s/?#:@]+$/

/** Adds `https://` to an address without a scheme, and `mailto:` to an email address. */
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

/**
 * Returns the address that a link from another user may open. Returns null for an unsafe one, which is shown as plain
 * text.
 */
export function toSafeHref(stored: string | null | undefined) {
  if (!stored?.trim() || /^\s*\/(?!\/)/.test(stored)) return null
  const address = normalizeAddress(stored)
  return SAFE_PROTOCOLS.has(parse(address)?.protocol ?? '') ? address : null
}

/** Matches names that are more often files than sites. With a path, `https://` or `www.`, they count as addresses. */
const FILE_NAME = /^(?!www\.)[^/?#:@]+\.(?:gd|java|map|md|mov|pm|py|rs|sh|tf|zip)(?:[?#:][^/]*)?$/i

/**
 * Matches a word that ends with emojis or with punctuation such as `”` and `؟`, and captures the part before them. They
 * aren't part of an address, since browsers encode them in copied addresses. ASCII punctuation can be part of one.
 */
const BEFORE_SIGNS = /^(.*[\p{L}\p{N}]\p{M}*[!-/:-@[-`{-~]*)[^!-~\p{L}\p{M}\p{N}][^\p{L}\p{N}]*$/su
/** Matches the emojis that a word starts with, unless they are the name of a host, as in `🎉.com`. */
const LEADING_EMOJIS = /^[^\p{L}\p{N}]*[\p{ExtPict}\p{RI}][\p{EMod}\p{M}]*(?=[\p{L}\p{N}])/u

/** Returns the address in a word, or null. Only punctuation and emojis may surround it. */
export function findAddress(word: string) {
  const offset = LEADING_EMOJIS.exec(word)?.[0].length ?? 0
  const tokens = tokenize(word.slice(offset).replace(BEFORE_SIGNS, '$1')).map(token => token.toObject('https'))
  const found = tokens.filter(({ isLink }) => isLink)
  const [address] = found
  const isAlone = found.length === 1 && tokens.every(({ isLink, value }) => isLink || /^[\p{P}\p{S}]+$/u.test(value))
  if (!isAlone || !/[.:]/.test(address!.value) || FILE_NAME.test(address!.value)) return null
  if (!toSafeHref(address!.href)) return null
  return { ...address!, start: address!.start + offset, end: address!.end + offset }
}

/**
 * Matches a word up to the first letter of a script without spaces. Such letters belong to an address only after a
 * punctuation mark, as in `/wiki/日本`.
 */
const WORD = new RegExp(
  `[^\\s${CJK_RANGES}]+(?:(?<![a-z\\d])(?:(?=\\p{L})[${CJK_RANGES}])+[^\\s${CJK_RANGES}]*)*`,
  'giu',
)

/** Returns all addresses in a text, with their positions. */
export function findAddresses(text: string) {
  const found = filterMap(text.matchAll(WORD), ({ 0: word, index }) => {
    const address = findAddress(word)
    return address && { ...address, start: index + address.start, end: index + address.end }
  })
  if (found.length) return found
  // Letters before a dot may also be the name of a host, as in `日本語.jp`.
  const address = findAddress(text)
  return address ? [address] : []
}

/** Returns the host of a web address without `www.`, or the mailbox of an email address. */
function siteOf(address: string) {
  const url = parse(normalizeAddress(address))
  return url?.hostname.replace(/^www\./, '') || url?.pathname.toLowerCase() || ''
}

/**
 * Matches an address with `https://` or `www.`, which is recognized among other words, too. A bare host there may be
 * the name of a company.
 */
const EXPLICIT_ADDRESS = new RegExp(
  `(?<!(?![${CJK_RANGES}])[\\p{L}\\p{N}/=])(?:https?://|www\\.)[\\p{L}\\p{N}.-]+(?:[:/?#][^\\s()]*)?`,
  'iu',
)

/** Matches invisible characters. */
const INVISIBLE = /[\p{Default_Ignorable_Code_Point}\f\r\u2028\u2029\uFFF9-\uFFFB]/gu
export const stripInvisible = (text: string) => text.replace(INVISIBLE, '')

/** Match control characters that reverse the displayed order of letters, or of the words between them. */
const [TURNS_LETTERS, TURNS_WORDS] = [/\u202E([^\u202C]*)/g, /[\u061C\u200E\u200F\u202A-\u202C\u2066-\u2069]/]

/** Returns the ways in which a text can be read: as it is written, and as control characters reorder it on the page. */
function readingsOf(text: string) {
  const written = text.normalize('NFKC')
  const readings = [
    written,
    written.replace(TURNS_LETTERS, (_, turned: string) => [...turned].reverse().join('')),
    written.split(TURNS_WORDS).reverse().join(''),
  ]
  return [...new Set(readings.map(stripInvisible))]
}

/**
 * Returns the addresses that a reading may name. There are two if a script without spaces is used: `公式サイトbank.com`
 * may be words before a host, or a host.
 */
function namedAddresses(reading: string) {
  const words = reading.split(/\s+/).filter(word => /[\p{L}\p{N}]/u.test(word))
  const alone = words.length === 1 && findAddress(words[0]!) ? words[0]! : null
  const word = alone ?? EXPLICIT_ADDRESS.exec(reading)?.[0] ?? ''
  return [findAddresses(word)[0], findAddress(word)].flatMap(address => address?.href ?? [])
}

/**
 * Returns a function that maps the address of a link with this text to the address that the link should open: its own,
 * unless the text names another site. A host includes its subdomains.
 */
export function createLinkResolver(text: string) {
  const named = readingsOf(text)
    .map(namedAddresses)
    .find(({ length }) => length > 0)
  const namedSites = named?.map(siteOf) ?? []
  return (href: string) => {
    if (!named) return href
    const site = siteOf(href)
    const isNamed = namedSites.some(host => site === host || (!host.includes('@') && site.endsWith(`.${host}`)))
    return isNamed ? href : named[0]!
  }
}
export const resolveLinkTarget = (text: string, href: string) => createLinkResolver(text)(href)

/**
 * Returns the address of a picture if all users can load it, or else null. Allows any `https:` address, and the
 * product's own hosts with `http:`, too.
 */
export function toSafePictureAddress(stored: string | null | undefined) {
  const url = parse(stored ?? '')
  if (!url) return null
  const own = [settings.assetHost, settings.gifHost].map(host => parse(urlOnHost(host, '/'))?.origin)
  return url.protocol === 'https:' || (url.protocol === 'http:' && own.includes(url.origin)) ? url.href : null
}
