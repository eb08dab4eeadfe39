import { contentPolicy } from './contentPolicy.ts'
import type { HeaderRules } from './platform/platform.ts'
import type { Settings } from './settings.ts'

/** The web host with its two sub-hosts. */
const hostsOf = (webHost: string) => ['', 'www.', 'staging.'].map(name => name + webHost)

/** Lets the page speak to the product's hosts as if it came from there. */
export function headerRules(webHost: string, pageAddress: string): HeaderRules {
  const { host, origin } = new URL(`https://${webHost}`)
  const page = new URL(pageAddress)
  return {
    hosts: hostsOf(host),
    request: { Origin: origin },
    response: { 'Access-Control-Allow-Origin': `${page.protocol}//${page.host}` },
  }
}

/** What the pages of the shell's own origin may load and do. */
export const pagePolicy = ({ webHost, assetHost, gifHost }: Pick<Settings, 'webHost' | 'assetHost' | 'gifHost'>) =>
  contentPolicy({ webHosts: hostsOf(webHost), assetHost, gifHost })
