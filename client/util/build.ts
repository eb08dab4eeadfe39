/** Which build this is. The build of the page fills in the first two from the settings `MIREVO_COMMIT` and the time. */
declare const __COMMIT__: string
declare const __BUILD_DATE__: string

export const commit = __COMMIT__
export const date = __BUILD_DATE__
export const version = '1.2.321'
export const lastWhatsNew = '2027-01-01T00:00:00.000Z'
