import { getRouter } from '#client/navigation/router.ts'
import { afterInitialization } from '#client/session/afterInitialization.ts'
import { logError } from '#client/util/errors.ts'

/** Where a phone tells that the program was opened through an address. */
export interface OpenedAddresses {
  addListener(event: 'appUrlOpen', listener: (opened: { url: string }) => void): Promise<unknown>
}

/** Opens the page that such an address names, once somebody can be signed in. */
export function startDeepLinkListener(addresses: OpenedAddresses) {
  addresses.addListener('appUrlOpen', ({ url }) => follow(url).catch(logError)).catch(logError)
}

async function follow(address: string) {
  const { pathname } = new URL(address)
  await afterInitialization(() => getRouter().push(pathname))
}
