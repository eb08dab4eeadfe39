import type { ServiceKind } from './model/profileLinks.ts'

/** The hosts of the product's servers, and options that depend on them. */
export interface Settings {
  /** Host of the socket and of uploads, with an optional port. Also the key of this client in the status file. */
  webHost: string
  /** Host of stored pictures and sounds. */
  assetHost: string
  gifHost: string
  /** Name of a GIF on `gifHost` that the editor's menus show as an example. */
  sampleGif: string
  /** Path of a picture on `assetHost` that the editor's menus show as an example. */
  samplePicture: string
  /** Host of the marketing site. */
  siteHost: string
  /** Hosts of the services that the usernames in profile links lead to. */
  linkHosts: Record<ServiceKind, string>
  /** IDs of the accounts that can see the developer page. */
  debugAccountIds: number[]
  /** Whether connections to this machine are encrypted. Connections to other hosts always are. */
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

/** Changes the settings. Call it once, before the first store is used. */
export function updateSettings(given: Partial<Settings>) {
  Object.assign(settings, given)
}

/** Loads the settings from the server of the page. Without a settings file, the page uses the default hosts. */
export async function loadSettings() {
  const response = await fetch('/settings.json')
  if (response.ok && response.headers.get('content-type')?.includes('json')) updateSettings(await response.json())
}

/** Includes names that end in `.localhost`, such as the origin of the desktop shell's pages. */
const LOOPBACK = /^((.+\.)?localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

export const isLoopback = (host: string) => LOOPBACK.test(host)

/** Returns the URL of a path on a host. */
export function urlOnHost(host: string, path: string, protocol: 'http' | 'ws' = 'http') {
  const isUnencrypted = !settings.secure && isLoopback(host)
  return `${protocol}${isUnencrypted ? '' : 's'}://${host}${path}`
}

/** Encodes a user's text as a single path segment. Removes "." and "..", which would change the directory. */
export const encodePathSegment = (text: string) => (/^\.{1,2}$/.test(text) ? '' : encodeURIComponent(text))
