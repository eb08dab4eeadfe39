import { getRouter } from '#client/navigation/router.ts'
import { afterInitialization } from '#client/stores/afterInitialization.ts'
import { logError } from '#client/util/errors.ts'
import type { AddressesPlugin } from '#ui/kit/platform/phone/plugins.ts'

/** Opens the page that an address from outside names, once it is known who is signed in. */
export function startDeepLinkListener(addresses: AddressesPlugin) {
  addresses.onOpened(address => void follow(address).catch(logError)).catch(logError)
}

async function follow(address: string) {
  const { pathname } = new URL(address)
  await afterInitialization(() => getRouter().push(pathname))
}
