import { encodePathSegment, settings, urlOnHost } from '#client/settings.ts'

/** Returns the address of a GIF that is 200 pixels wide. */
export const gifMediaUrl = (slug: string) => urlOnHost(settings.gifHost, `/media/${encodePathSegment(slug)}/200w.webp`)
