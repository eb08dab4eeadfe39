import type { PlatformOptions, WindowOptions } from '../platform.ts'
import { bridge } from './bridge.ts'
import type { Session } from './devtools.ts'
import { links } from './links.ts'
import { menuScript } from './menu/script.ts'
import { addPageScript } from './pageScript.ts'
import { answerPage } from './pages.ts'
import { shortcutsScript } from './shortcuts.ts'
import type { ChromiumWindow } from './window.ts'

/** Readies a page that waits for its first document, and lets it go on. `frameId` is its outermost frame. */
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
  // A page that has gone meanwhile needs none.
  const answer = (method: string, params: object) => void page.send(method, params).catch(() => {})
  page.on('Fetch.requestPaused', paused => {
    const { request, requestId, resourceType } = paused
    const isWindows = resourceType === 'Document' && paused.frameId === frameId
    if (isWithin(platform.pages.origin, request.url)) void answerPage(page, platform, paused).catch(console.error)
    else if (!isWindows || isAtHome(request.url)) answer('Fetch.continueRequest', { requestId })
    else {
      // Aborted, the present document stays.
      answer('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      report(request.url)
    }
  })
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== frameId) return
    const isHome = frame.securityOrigin === home.origin
    if (isHome) window.address = frame.url
    // A frame of another site can put a document of its own in the page's place, without a request that could be stopped.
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
  // A hidden page would get no frames to start with.
  if (hidden) await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
  await page.send('Runtime.runIfWaitingForDebugger')
}
