import { toSafePictureAddress } from '../links.ts'
import type { ImageAttributes, LocalPicture } from '../model/jsonContentBuilder.ts'

const UUID = /^[\da-f-]{36}$/i
const EMBEDDED = /^data:(image\/[\w.+-]+);base64,(.+)$/is
/** Maximum size of a placeholder in bytes, which pages contain until the real picture has loaded. */
const DOT_SIZE = 100

function readEmbedded(address: string) {
  const [, type, data] = EMBEDDED.exec(address) ?? []
  if (!type || !data) return null
  try {
    const bytes = Uint8Array.from(atob(data), letter => letter.charCodeAt(0))
    return bytes.length > DOT_SIZE ? new File([bytes], 'picture', { type: type.toLowerCase() }) : null
  } catch {
    return null
  }
}

/** Whether an address refers to a picture in the memory of this page. Those of other pages can't be read here. */
const isLocal = (address: string) => address.startsWith(`blob:${location.origin}/`)

/**
 * Pictures that were copied during their upload, keyed by their address in HTML. A pasted copy isn't uploaded again.
 */
const copied = new Map<string, LocalPicture>()
export function addressForCopy(picture: LocalPicture) {
  const address = 'address' in picture ? picture.address : URL.createObjectURL(picture)
  copied.set(address, picture)
  return address
}

/**
 * Returns the attributes for a picture in HTML, or null if it can't be shown. An embedded or local picture still has to
 * be uploaded.
 */
export function readPicture(picture: HTMLElement): ImageAttributes | null {
  const { uuid } = picture.dataset
  if (uuid !== undefined && UUID.test(uuid)) return { uuid }
  const address = picture.getAttribute('src') ?? ''
  const file = isLocal(address) ? (copied.get(address) ?? { address }) : readEmbedded(address)
  if (file) return { file }
  const customSource = toSafePictureAddress(address)
  return customSource ? { customSource } : null
}
