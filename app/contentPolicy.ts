interface Hosts {
  /** Hosts that the page may connect to. */
  webHosts: string[]
  /** Hosts of pictures and sounds, and of GIFs. */
  assetHost: string
  gifHost: string
}

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/
export const isLoopback = (host: string) => LOOPBACK.test(host)

/** Returns the sources for a host. Hosts on this machine may also be used without encryption. */
const on = (host: string, protocol: 'http' | 'ws') => [
  `${protocol}s://${host}`,
  ...(isLoopback(host) ? [`${protocol}://${host}`] : []),
]

/** Returns the page's `Content-Security-Policy` header. Everything that it doesn't list is blocked. */
export function contentPolicy({ webHosts, assetHost, gifHost }: Hosts) {
  const assets = on(assetHost, 'http')
  const rules = {
    'default-src': ["'none'"],
    'script-src': ["'self'"],
    // Texts and looks contain inline styles for their colors and sizes.
    'style-src': ["'self'", "'unsafe-inline'"],
    'font-src': ["'self'"],
    // Texts may show pictures from any https address.
    'img-src': ["'self'", 'data:', 'blob:', 'https:', ...assets, ...on(gifHost, 'http')],
    'media-src': ["'self'", ...assets],
    // Some browsers paste a picture as a blob address, which the page has to fetch.
    'connect-src': ["'self'", 'blob:', ...webHosts.flatMap(host => [...on(host, 'http'), ...on(host, 'ws')])],
    'base-uri': ["'none'"],
    'form-action': ["'none'"],
    'frame-ancestors': ["'none'"],
  }
  return Object.entries(rules)
    .map(([rule, sources]) => [rule, ...new Set(sources)].join(' '))
    .join('; ')
}
