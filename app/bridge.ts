import type { Settings } from './settings.ts'

interface BridgeWindows {
  hideSplashScreen(): Promise<void>
  refresh(): Promise<void>
}
type Asked = Pick<Settings, 'statusAddress' | 'embedHosts'>

/** Maximum number of redirects for a document to embed. */
const MAX_REDIRECTS = 5

/** Returns the functions of the shell that the page can call. */
export function shellBridge(windows: BridgeWindows, { statusAddress, embedHosts }: Asked) {
  return {
    hideSplashScreen: () => windows.hideSplashScreen(),
    refresh: () => windows.refresh(),

    async getStatus(): Promise<unknown> {
      const now = Date.now()
      console.log(`GET STATUS: ${now}`)
      const address = new URL(statusAddress)
      address.searchParams.set('cache-bust', String(now))
      return (await succeeded(await fetch(address))).json()
    },

    async getTikTokEmbed(address: unknown): Promise<string> {
      const hosts = embedHosts.split(/\s+/)
      let next = String(address)
      for (let moves = 0; moves <= MAX_REDIRECTS; moves++) {
        const response = await fetch(embedAddress(next, hosts), { redirect: 'manual' })
        const moved = response.headers.get('location')
        if (response.status < 300 || response.status >= 400 || !moved) return (await succeeded(response)).text()
        next = new URL(moved, next).href
      }
      throw new Error('The embedded document redirects too often.')
    },
  }
}

function embedAddress(address: string, hosts: string[]) {
  const url = URL.canParse(address) ? new URL(address) : null
  if (url?.protocol !== 'https:' || !hosts.includes(url.host))
    throw new Error('Documents from this address cannot be embedded.')
  return url
}

async function succeeded(response: Response) {
  if (!response.ok) throw new Error(`${new URL(response.url).host} responded with status ${response.status}.`)
  return response
}
