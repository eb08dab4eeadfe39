import { settings, urlOnHost } from '#client/settings.ts'

/** Returns the URL of one of the product's own pictures. */
export const productPictureUrl = (name: string) => urlOnHost(settings.assetHost, `/web/${name}.png`)

/** Returns the URL of a page on the marketing site. */
export const sitePageUrl = (path: string) => urlOnHost(settings.siteHost, path)
