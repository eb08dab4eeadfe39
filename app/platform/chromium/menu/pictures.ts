import type { Session } from '../devtools.ts'

/** A picture as it was loaded, for the page to save or copy: it may not read those of other hosts itself. */
export interface Picture {
  /** In base64. */
  content: string
  type: string
  /** For the file that it is saved as. */
  name: string
}

const endings: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'image/x-icon': 'ico',
  'image/vnd.microsoft.icon': 'ico',
}

/** The name that the picture has at its address, or else its title; what a file can't be called the browser replaces. */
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
  if (type !== 'Image') throw new Error(`The page shows no picture from ${address.slice(0, 200)}`)
  const asked = { frameId: frameTree.frame.id, url: address }
  const { content, base64Encoded } = await page.send('Page.getResourceContent', asked)
  return {
    content: base64Encoded ? content : Buffer.from(content).toString('base64'),
    type: mimeType,
    name: pictureName(address, mimeType, title),
  }
}
