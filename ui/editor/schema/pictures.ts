import { toSafePictureAddress } from '../links.ts'
import type { ImageAttributes, LocalPicture } from '../model/jsonContentBuilder.ts'

const UUID = /^[\da-f-]{36}$/i
const EMBEDDED = /^data:(image\/[\w.+-]+);base64,(.+)$/is
/** Pages put a dot of few bytes where a picture is still to come. */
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

/** Whether an address names a picture that this page holds. Those that other pages hold can't be read here. */
const isLocal = (address: string) => address.startsWith(`blob:${location.origin}/`)

/** What was copied while it was uploaded, by its address in HTML: pasted, it is the same picture, and goes up only once. */
const copied = new Map<string, LocalPicture>()
export function addressForCopy(picture: LocalPicture) {
  const address = 'address' in picture ? picture.address : URL.createObjectURL(picture)
  copied.set(address, picture)
  return address
}

/** What a picture in HTML is to the editor; null for one that can't be shown. One that is embedded or only here is yet to be uploaded. */
export function readPicture(picture: HTMLElement): ImageAttributes | null {
  const { uuid } = picture.dataset
  if (uuid !== undefined && UUID.test(uuid)) return { uuid }
  const address = picture.getAttribute('src') ?? ''
  const file = isLocal(address) ? (copied.get(address) ?? { address }) : readEmbedded(address)
  if (file) return { file }
  const customSource = toSafePictureAddress(address)
  return customSource ? { customSource } : null
}
