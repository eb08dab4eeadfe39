import { addressOn, pathPart, settings } from '#client/settings.ts'

/** The picture of a GIF, 200 pixels wide. */
export const gifMediaUrl = (slug: string) => addressOn(settings.gifHost, `/media/${pathPart(slug)}/200w.webp`)
