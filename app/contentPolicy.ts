interface Hosts {
  /** Every host that the page may speak to. */
  webHosts: string[]
  /** The hosts of stored pictures and sounds, and of moving pictures. */
  assetHost: string
  gifHost: string
}

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/
export const isLoopback = (host: string) => LOOPBACK.test(host)

/** The sources on a host. One on this machine may be spoken to in the clear as well. */
const on = (host: string, protocol: 'http' | 'ws') => [
  `${protocol}s://${host}`,
  ...(isLoopback(host) ? [`${protocol}://${host}`] : []),
]

/** What the page may load and do, as the header `Content-Security-Policy` says it. Whatever isn't named is refused. */
export function contentPolicy({ webHosts, assetHost, gifHost }: Hosts) {
  const assets = on(assetHost, 'http')
  const rules = {
    'default-src': ["'none'"],
    'script-src': ["'self'"],
    // Texts and looks carry their colours and sizes with them.
    'style-src': ["'self'", "'unsafe-inline'"],
    'font-src': ["'self'"],
    // A text may show a picture from any secure address.
    'img-src': ["'self'", 'data:', 'blob:', 'https:', ...assets, ...on(gifHost, 'http')],
    'media-src': ["'self'", ...assets],
    // Some browsers paste a picture as an address that only the page itself can read.
    'connect-src': ["'self'", 'blob:', ...webHosts.flatMap(host => [...on(host, 'http'), ...on(host, 'ws')])],
    'base-uri': ["'none'"],
    'form-action': ["'none'"],
    'frame-ancestors': ["'none'"],
  }
  return Object.entries(rules)
    .map(([rule, sources]) => [rule, ...new Set(sources)].join(' '))
    .join('; ')
}
