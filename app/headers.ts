import type { HeaderRules } from './platform/platform.ts'

/** Lets the page speak to the product's hosts as if it came from there. */
export function headerRules(webHost: string, pageAddress: string): HeaderRules {
  const { host, origin } = new URL(`https://${webHost}`)
  const page = new URL(pageAddress)
  return {
    hosts: ['', 'www.', 'staging.'].map(name => name + host),
    request: { Origin: origin },
    response: { 'Access-Control-Allow-Origin': `${page.protocol}//${page.host}` },
  }
}
