import { addressOn, settings } from '#client/settings.ts'

/** A picture that came with the page. */
export const productPicture = (name: string) => addressOn(settings.assetHost, `/web/${name}.png`)

/** A page of the marketing site. */
export const sitePage = (path: string) => addressOn(settings.siteHost, path)
