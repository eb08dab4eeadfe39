import { afterEach, expect, test, vi } from 'vitest'
import { shellBridge } from './bridge.ts'
import { headerRules } from './headers.ts'
import { outsideAddress } from './outside.ts'

const windows = { hideSplashScreen: async () => {}, refresh: async () => {} }
const bridge = shellBridge(windows, { statusAddress: 'https://status.test/s.json?a=1', embedHosts: 'a.test b.test' })

/** Stubs `fetch` with documents by address. A document that is itself an address is a redirect. */
function serve(documents: Record<string, string>) {
  const fetch = vi.fn(async (url: URL) => {
    const found = documents[url.origin + url.pathname]
    if (found?.startsWith('https:')) return new Response(null, { status: 302, headers: { location: found } })
    const response = new Response(found ?? 'gone', { status: found === undefined ? 404 : 200 })
    return Object.defineProperty(response, 'url', { value: url.href })
  })
  vi.stubGlobal('fetch', fetch)
  return fetch
}
afterEach(() => void vi.unstubAllGlobals())

test('bypasses caches for the status file and passes errors on to the page', async () => {
  const fetch = serve({ 'https://status.test/s.json': '{"product.test":{"status":"success"}}' })
  expect(await bridge.getStatus()).toEqual({ 'product.test': { status: 'success' } })
  expect(String(fetch.mock.calls[0]![0])).toMatch(/\?a=1&cache-bust=\d{13}$/)
  serve({})
  await expect(bridge.getStatus()).rejects.toThrow('status.test responded with status 404')
})

test('fetches documents to embed from the listed hosts only, even after a redirect', async () => {
  const fetch = serve({
    'https://a.test/moved': 'https://b.test/clip',
    'https://b.test/clip': '<p>clip</p>',
    'https://a.test/away': 'https://inner.test/secret',
    'https://a.test/circle': 'https://a.test/circle',
  })
  expect(await bridge.getTikTokEmbed('https://a.test/moved')).toBe('<p>clip</p>')
  await expect(bridge.getTikTokEmbed('https://a.test/circle')).rejects.toThrow('redirects too often')
  const refused = [
    'https://a.test/away',
    'http://a.test/moved',
    'https://a.test.evil.test/',
    'https://a.test@evil.test/',
    7,
  ]
  for (const address of refused) await expect(bridge.getTikTokEmbed(address)).rejects.toThrow('cannot be embedded')
  expect(fetch.mock.calls.filter(([url]) => !['a.test', 'b.test'].includes(url.host))).toEqual([])
})

test.each([
  ['https://app.mirevo.localhost/groups/1?a=b', 'https://app.mirevo.localhost'],
  ['file:///opt/page/index.html', 'file://'],
])('lets a page at %s send requests to the product’s hosts', (address, allowed) => {
  expect(headerRules('product.test', address)).toEqual({
    hosts: ['product.test', 'www.product.test', 'staging.product.test'],
    request: { Origin: 'https://product.test' },
    response: { 'Access-Control-Allow-Origin': allowed },
  })
})

test.each([
  ['HTTPS://Example.com', 'https://example.com/'],
  ['mailto:mira@mirevo.test', 'mailto:mira@mirevo.test'],
  ['javascript:alert(1)', null],
  ['file:///etc/passwd', null],
  ['ms-settings:privacy', null],
  ['--help', null],
  ['https://own.test/groups', null],
])('turns the link %s into the external address %s', (address, opened) => {
  expect(outsideAddress(address, 'https://own.test')).toBe(opened)
})
