import type { PlatformOptions, WindowOptions } from '../platform.ts'
import { bridge } from './bridge.ts'
import type { Session } from './devtools.ts'
import { links } from './links.ts'
import { menuScript } from './menu/script.ts'
import { addPageScript } from './pageScript.ts'
import { serveFile } from './pages.ts'
import { shortcutsScript } from './shortcuts.ts'
import type { ChromiumWindow } from './window.ts'

/** Sets up a page that is paused before its first document, and resumes it. `frameId` is the page's main frame. */
export async function preparePage(
  page: Session,
  frameId: string,
  window: ChromiumWindow,
  { url, hidden, bridges = {} }: WindowOptions,
  platform: PlatformOptions,
) {
  const report = (address: string) => window.emit('link', address)
  const isWithin = (origin: string, address: string) => address.startsWith(`${origin}/`)
  const home = { frameId, origin: new URL(url).origin }
  const isAtHome = (address: string) => address === url || isWithin(home.origin, address)

  let hasArrived = false
  // Ignores errors, since the page may have closed in the meantime.
  const send = (method: string, params: object) => void page.send(method, params).catch(() => {})
  page.on('Fetch.requestPaused', paused => {
    const { request, requestId, resourceType } = paused
    const isWindows = resourceType === 'Document' && paused.frameId === frameId
    if (isWithin(platform.pages.origin, request.url)) void serveFile(page, platform, paused).catch(console.error)
    else if (!isWindows || isAtHome(request.url)) send('Fetch.continueRequest', { requestId })
    else {
      // When the request is aborted, the current document stays.
      send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      report(request.url)
    }
  })
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== frameId) return
    const isHome = frame.securityOrigin === home.origin
    if (isHome) window.address = frame.url
    // A cross-site frame can replace the page without a request that could be blocked. Load the page again.
    else if (hasArrived && !isAtHome(frame.unreachableUrl ?? ''))
      void page.send('Page.navigate', { url: window.address }).catch(() => {})
    hasArrived ||= isHome
  })
  page.on('Page.navigatedWithinDocument', frame => {
    if (frame.frameId === frameId && isAtHome(frame.url)) window.address = frame.url
  })

  await page.send('Runtime.enable')
  await page.send('Page.enable')
  await page.send('Fetch.enable', {
    patterns: [{ urlPattern: `${platform.pages.origin}/*` }, { urlPattern: '*', resourceType: 'Document' }],
  })
  for (const script of [bridge(bridges), links(report), menuScript(page), shortcutsScript])
    await addPageScript(page, home, script)
  // Without this, a hidden page gets no animation frames and can't start.
  if (hidden) await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
  await page.send('Runtime.runIfWaitingForDebugger')
}
