import { contentPolicy } from './contentPolicy.ts'
import type { HeaderRules } from './platform/platform.ts'
import type { Settings } from './settings.ts'

const hostsOf = (webHost: string) => ['', 'www.', 'staging.'].map(name => name + webHost)

/** Returns rules that let the page send requests to the product's hosts as if it had their origin. */
export function headerRules(webHost: string, pageAddress: string): HeaderRules {
  const { host, origin } = new URL(`https://${webHost}`)
  const page = new URL(pageAddress)
  return {
    hosts: hostsOf(host),
    request: { Origin: origin },
    response: { 'Access-Control-Allow-Origin': `${page.protocol}//${page.host}` },
  }
}

/** Returns the content security policy for the pages of the shell's own origin. */
export const pagePolicy = ({ webHost, assetHost, gifHost }: Pick<Settings, 'webHost' | 'assetHost' | 'gifHost'>) =>
  contentPolicy({ webHosts: hostsOf(webHost), assetHost, gifHost })
