import { addressOn, pathPart, settings } from '#client/settings.ts'

/** Returns the address of a GIF that is 200 pixels wide. */
export const gifMediaUrl = (slug: string) => addressOn(settings.gifHost, `/media/${pathPart(slug)}/200w.webp`)
