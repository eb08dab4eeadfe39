import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

/**
 * Supported encodings, best first. Brotli's default quality would need a second for the page's largest script, and save
 * only another tenth.
 */
const ENCODINGS = {
  br: (bytes: Buffer) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes),
}
type Encoding = keyof typeof ENCODINGS

/** Returns the best encoding that a client accepts, according to its header `Accept-Encoding`. */
export function encodingFor(accepted = ''): Encoding | undefined {
  const named = accepted.split(',').map(part => part.trim().split(/\s*;\s*q=/))
  const isAccepted = (encoding: string) => named.some(([name, weight = 1]) => name === encoding && Number(weight) > 0)
  return (Object.keys(ENCODINGS) as Encoding[]).find(isAccepted)
}

const kept = new Map<string, { changed: number; bytes: Promise<Buffer> }>()

/**
 * Returns a compressed file. Compresses each version of a file only once, since every visit requests the same few
 * files.
 */
export function compressed(file: string, changed: number, encoding: Encoding) {
  const key = `${encoding} ${file}`
  const known = kept.get(key)
  if (known?.changed === changed) return known.bytes
  const bytes = readFile(file).then(ENCODINGS[encoding])
  kept.set(key, { changed, bytes })
  bytes.catch(() => kept.delete(key))
  return bytes
}
