/**
 * Part of `npm run bench`: load time and downloads of a page on a slow connection.
 * `npx tsx tests/bench/firstLoad.ts 0.1` uses a tenth of the large account's data.
 */
import { openSite } from '../page/browser.ts'
import { buildPage } from '../page/build.ts'
import { fillAccount } from './largeAccount.ts'
import { startSlowProxy } from './slowProxy.ts'

const RUNS = 3

const built = await buildPage()
const site = await openSite({ page: built.folder })
const owner = await site.server.newPerson('Ada')
const { groups } = fillAccount(site.server.data, owner.accountId, Number(process.argv[2] ?? 1))
const proxy = await startSlowProxy(site.server.port)

/** Loads the path twice in a new browser context: with an empty cache and with a filled one. */
async function load(path: string, awaited: string, signedIn: boolean) {
  const given = { baseURL: proxy.address }
  const page = signedIn ? (await site.openAs(owner, '/mail.json', given)).page : await site.open('/mail.json', given)
  page.setDefaultTimeout(60_000)
  const costs = []
  for (let time = 0; time < 2; time++) {
    const { requests, bytes } = proxy.forwarded
    await page.goto(path, { waitUntil: 'commit' })
    await page.locator(awaited).first().waitFor()
    const milliseconds = await page.evaluate(() => Math.round(performance.now()))
    const kilobytes = Math.round((proxy.forwarded.bytes - bytes) / 1000)
    costs.push({ milliseconds, kilobytes, requests: proxy.forwarded.requests - requests })
    await page.waitForTimeout(2000)
  }
  await page.context().close()
  return costs as [Cost, Cost]
}
type Cost = Record<'milliseconds' | 'kilobytes' | 'requests', number>

/** Returns the median run by load time, for the first load and for the second. */
async function measure(path: string, awaited: string, signedIn = false) {
  const runs: [Cost, Cost][] = []
  for (let run = 0; run < RUNS; run++) runs.push(await load(path, awaited, signedIn))
  const middle = (time: 0 | 1) =>
    runs.map(costs => costs[time]).sort((a, b) => a.milliseconds - b.milliseconds)[RUNS >> 1]!
  return [middle(0), middle(1)]
}

const [signIn, signInAgain] = await measure('/signIn', 'input[type=password]')
const [chat, chatAgain] = await measure(`/groups/${groups[1]!.id}/chat`, '.message', true)
console.log('Page load on a connection with 4 Mbit/s')
console.table({ 'sign-in': signIn, 'sign-in, cached': signInAgain, 'chat page': chat, 'chat page, cached': chatAgain })

proxy.close()
await site.close()
built.remove()
