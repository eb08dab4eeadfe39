import type { ServiceKind } from './model/profileLinks.ts'

/** Where the product's servers are. */
export interface Settings {
  /** Host, with its port where it has one, of the socket and the uploads; also this client's key in the status file. */
  webHost: string
  /** Host of stored pictures and sounds. */
  assetHost: string
  gifHost: string
  /** What the editor's menus show of a GIF: its name on that host. */
  sampleGif: string
  /** What they show of a picture: its path on the host of stored pictures. */
  samplePicture: string
  /** Host of the marketing site. */
  siteHost: string
  /** Where the names in the links of profiles lead. */
  linkHosts: Record<ServiceKind, string>
  /** The accounts that see the developer page. */
  debugAccountIds: number[]
  /** When false, hosts on this machine are spoken to in the clear. Any other host always gets a secure connection. */
  secure: boolean
}

export const settings: Settings = {
  webHost: 'app.mirevo.example',
  assetHost: 'assets.mirevo.example',
  gifHost: 'gifs.mirevo.example',
  sampleGif: 'wave',
  samplePicture: '/web/splash.png',
  siteHost: 'www.mirevo.example',
  linkHosts: {
    Discord: 'discord.com',
    Facebook: 'www.facebook.com',
    Instagram: 'www.instagram.com',
    LinkedIn: 'www.linkedin.com',
    Tiktok: 'www.tiktok.com',
    Twitch: 'www.twitch.tv',
    Twitter: 'x.com',
    Youtube: 'www.youtube.com',
  },
  debugAccountIds: [],
  secure: true,
}

/** Called once, before the first store is used. */
export function configure(given: Partial<Settings>) {
  Object.assign(settings, given)
}

/** Reads what the server of the page has put beside it; without such a file the page speaks to the product's hosts. */
export async function loadSettings() {
  const reply = await fetch('/settings.json')
  if (reply.ok && reply.headers.get('content-type')?.includes('json')) configure(await reply.json())
}

/** Names that end in `.localhost` mean this machine too, such as the origin of the desktop shell's pages. */
const LOOPBACK = /^((.+\.)?localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

export const isLoopback = (host: string) => LOOPBACK.test(host)

/** The address of a path on one of the hosts. */
export function addressOn(host: string, path: string, protocol: 'http' | 'ws' = 'http') {
  const plain = !settings.secure && isLoopback(host)
  return `${protocol}${plain ? '' : 's'}://${host}${path}`
}

/** What others wrote, as one part of a path and no more: two dots alone would lead out of it. */
export const pathPart = (text: string) => (/^\.{1,2}$/.test(text) ? '' : encodeURIComponent(text))
