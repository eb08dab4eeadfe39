const starts = (bytes: Uint8Array, text: string, at = 0) =>
  [...text].every((letter, index) => bytes[at + index] === letter.charCodeAt(0))

/** Matches an SVG file up to its root element, which may follow whitespace, declarations and comments. */
const SVG = /^(?:\s|<\?[^>]*>|<!--(?:(?!-->)[\s\S])*-->|<!DOCTYPE\s+svg(?:[^>[]|\[[^\]]*\])*>)*<svg[\s>]/i

const TYPES: [type: string, fits: (bytes: Uint8Array) => boolean][] = [
  ['image/png', bytes => starts(bytes, '\x89PNG\r\n\x1a\n')],
  ['image/jpeg', bytes => starts(bytes, '\xff\xd8\xff')],
  ['image/gif', bytes => starts(bytes, 'GIF87a') || starts(bytes, 'GIF89a')],
  [
    'image/heic',
    bytes => starts(bytes, 'ftyp', 4) && ['heic', 'heix', 'mif1', 'msf1'].some(brand => starts(bytes, brand, 8)),
  ],
  ['image/svg+xml', bytes => SVG.test(new TextDecoder().decode(bytes.subarray(0, 4096)))],
]

/** Returns the media type of a picture, based only on its bytes, not on its name or on what the client claims. */
export const pictureType = (bytes: Uint8Array) => TYPES.find(([, fits]) => fits(bytes))?.[0]
