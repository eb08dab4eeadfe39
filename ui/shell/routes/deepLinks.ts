import { getRouter } from '#client/navigation/router.ts'
import { afterInitialization } from '#client/stores/afterInitialization.ts'
import { logError } from '#client/util/errors.ts'
import type { AddressesPlugin } from '#ui/kit/platform/phone/plugins.ts'

/** Opens the pages of deep links, after initialization at the earliest. */
export function startDeepLinkListener(addresses: AddressesPlugin) {
  addresses.onOpened(url => void openDeepLink(url).catch(logError)).catch(logError)
}

async function openDeepLink(url: string) {
  const { pathname } = new URL(url)
  await afterInitialization(() => getRouter().push(pathname))
}
