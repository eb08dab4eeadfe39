import { tokenize } from 'linkifyjs'
import isURL from 'validator/es/lib/isURL.js'
import { addressOn, settings } from '#client/settings.ts'
import { filterMap } from '#client/util/lists.ts'
import { UNSPACED } from './model/unspaced.ts'

/** Whether a text reads as a web address, with or without `https://` before it. */
export const isWebAddress = (text: string) => isURL(text)

/** A scheme, and not the host before a port. */
const SCHEME = /^[a-z][a-z\d+.-]*:(?!\d+(?:[/?#]|$))/i
const LINKED = new Set(['http:', 'https:', 'mailto:'])

/** The address of a mailbox. With `https://` before it, the name in it would be sent to the host. */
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

/** Names that belong to files more often than to sites. With a path, `https://` or `www.` they are addresses. */
const FILE_NAME = /^(?!www\.)[^/?#:@]+\.(?:gd|java|map|md|mov|pm|py|rs|sh|tf|zip)(?:[?#:][^/]*)?$/i

/** What stands before emojis at the end of a word. They belong to no address: a copied one has its own encoded. */
const BEFORE_EMOJIS = /^(.*[\p{L}\p{N}]\p{P}*)[\p{ExtPict}\p{RI}][^\p{L}\p{N}]*$/su

/** The address in a word, typed, pasted or sent; only punctuation and emojis may stand around it. */
export function findAddress(word: string) {
  const tokens = tokenize(word.replace(BEFORE_EMOJIS, '$1')).map(token => token.toObject('https'))
  const found = tokens.filter(({ isLink }) => isLink)
  const [address] = found
  const isAlone = found.length === 1 && tokens.every(({ isLink, value }) => isLink || /^[\p{P}\p{S}]+$/u.test(value))
  if (!isAlone || !/[.:]/.test(address!.value) || FILE_NAME.test(address!.value)) return null
  return toSafeHref(address!.href) ? address! : null
}

/** What stands beside words without blanks. Their letters belong to an address only behind a sign, as in `/wiki/日本`. */
const WORD = new RegExp(`[^\\s${UNSPACED}]+(?:(?<![a-z\\d])(?:(?=\\p{L})[${UNSPACED}])+[^\\s${UNSPACED}]*)*`, 'giu')

/** All addresses in a text. */
export const findAddresses = (text: string) =>
  filterMap(text.matchAll(WORD), ({ 0: word, index }) => {
    const address = findAddress(word)
    return address && { ...address, start: index + address.start, end: index + address.end }
  })

/** A host or a mailbox. */
function placeOf(address: string) {
  const url = parse(normalizeAddress(address))
  return url?.hostname.replace(/^www\./, '') || url?.pathname.toLowerCase() || ''
}

/** An address that stands for itself among other words, too, where a mere host may be the name of a firm. */
const WRITTEN_OUT = /(?<![\p{L}\p{N}/=])(?:https?:\/\/|www\.)[\p{L}\p{N}.-]+(?:[:/?#][^\s()]*)?/iu

/** Signs that take no room on the page. */
const UNSEEN = /[\p{Default_Ignorable_Code_Point}\f\r\u2028\u2029\uFFF9-\uFFFB]/gu
export const withoutUnseen = (text: string) => text.replace(UNSEEN, '')

/** Signs after which a line runs from right to left: by letters, or by the words that stand between them. */
const [TURNS_LETTERS, TURNS_WORDS] = [/\u202E([^\u202C]*)/g, /[\u061C\u200E\u200F\u202A-\u202C\u2066-\u2069]/]

/** What a text reads as: as it is written, and as it stands there once such signs have turned it. */
function readingsOf(text: string) {
  const written = text.normalize('NFKC')
  const readings = [
    written,
    written.replace(TURNS_LETTERS, (_, turned: string) => [...turned].reverse().join('')),
    written.split(TURNS_WORDS).reverse().join(''),
  ]
  return [...new Set(readings.map(withoutUnseen))]
}

function addressIn(reading: string) {
  const words = reading.split(/\s+/).filter(word => /[\p{L}\p{N}]/u.test(word))
  const alone = words.length === 1 ? findAddress(words[0]!) : null
  return alone ?? findAddress(WRITTEN_OUT.exec(reading)?.[0] ?? '')
}

/**
 * Tells where each link with this text leads: to its address, unless the text names another place. A host stands for all
 * below it.
 */
export function targetsBehind(text: string) {
  const named = readingsOf(text)
    .map(addressIn)
    .find(address => address !== null)?.href
  const promised = named ? placeOf(named) : ''
  return (href: string) => {
    if (!named) return href
    const place = placeOf(href)
    const isBelow = !promised.includes('@') && place.endsWith(`.${promised}`)
    return place === promised || isBelow ? href : named
  }
}
export const targetOf = (text: string, href: string) => targetsBehind(text)(href)

/** From where everybody can load a picture: any secure address, and the product's own hosts wherever they are. */
export function toSafePictureAddress(stored: string | null | undefined) {
  const url = parse(stored ?? '')
  if (!url) return null
  const own = [settings.assetHost, settings.gifHost].map(host => parse(addressOn(host, '/'))?.origin)
  return url.protocol === 'https:' || (url.protocol === 'http:' && own.includes(url.origin)) ? url.href : null
}
