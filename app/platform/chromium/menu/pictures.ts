import type { Session } from '../devtools.ts'

/** A picture that the page has loaded, to save or copy. The page itself can't read pictures from other hosts. */
export interface Picture {
  /** Bytes of the picture, in Base64. */
  content: string
  type: string
  /** Name for the saved file. */
  name: string
}

const endings: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'image/x-icon': 'ico',
  'image/vnd.microsoft.icon': 'ico',
}

/** Returns a file name from the picture's address, or else from its title. The browser replaces invalid characters. */
function pictureName(address: string, type: string, title: string): string {
  const ending = endings[type] ?? type.replace('image/', '')
  const [, name] = /^https?:[^?#]*\/([^/?#]+)\.\w+(?:[?#]|$)/.exec(address) ?? []
  return `${(name && decoded(name)) || title.trim().slice(0, 80) || 'image'}.${ending}`
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

export async function readPicture(page: Session, address: string, title: string): Promise<Picture> {
  const { frameTree } = await page.send('Page.getResourceTree')
  const { type, mimeType } = frameTree.resources.find((resource: { url: string }) => resource.url === address) ?? {}
  if (type !== 'Image') throw new Error(`The page has no picture from ${address.slice(0, 200)}`)
  const asked = { frameId: frameTree.frame.id, url: address }
  const { content, base64Encoded } = await page.send('Page.getResourceContent', asked)
  return {
    content: base64Encoded ? content : Buffer.from(content).toString('base64'),
    type: mimeType,
    name: pictureName(address, mimeType, title),
  }
}
