/** Version information. The build replaces these two constants with the commit (`MIREVO_COMMIT`) and the build time. */
declare const __COMMIT__: string
declare const __BUILD_DATE__: string

export const commit = __COMMIT__
export const date = __BUILD_DATE__
export const version = '1.2.321'
export const lastWhatsNew = '2027-01-01T00:00:00.000Z'
