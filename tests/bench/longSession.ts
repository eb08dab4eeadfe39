/**
 * Part of `npm run bench`: long use of a large account in a real browser.
 * `npx tsx tests/bench/longSession.ts 0.1` uses a tenth of the account's data.
 */
import { openSite } from '../page/browser.ts'
import { buildPage } from '../page/build.ts'
import { fillAccount } from './largeAccount.ts'
import { measure } from './measure.ts'

const size = Number(process.argv[2] ?? 1)
const STARTS = 5
const VISITS = 10
const CARDS = 30
const EDITS = 30
const SWITCHES = 200
const CUTS = 20

const built = await buildPage()
const site = await openSite({ page: built.folder })
const owner = await site.server.newPerson('Ada')
const { groups } = fillAccount(site.server.data, owner.accountId, size)
const pathOf = ({ id }: { id: number }) => `/groups/${id}/chat`
const [busy, ...others] = groups as [(typeof groups)[0], ...typeof groups]

const { page } = await site.openAs(owner, pathOf(others[0]!))
page.setDefaultTimeout(60_000)
const newestOf = ({ newest }: { newest: number }) => page.locator(`.message[data-message-id="${newest}"]`)
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

/** Returns the time from navigation until the dock and a chat's newest message are rendered, in milliseconds. */
async function start(group: (typeof groups)[0]) {
  await page.goto(pathOf(group), { waitUntil: 'commit' })
  const painted = await page.waitForFunction(
    newest =>
      document.querySelector('.docked-item') &&
      document.querySelector(`.message[data-message-id="${newest}"]`) &&
      performance.now(),
    group.newest,
    { polling: 'raf' },
  )
  return Math.round((await painted.jsonValue()) as number)
}
const starts = []
for (const group of others.slice(0, STARTS)) starts.push(await start(group))
console.log(`Page load with ${groups.length} groups, until the dock and the chat are rendered, in milliseconds`)
console.table({ median: median([...starts]), slowest: Math.max(...starts) })

await page.waitForLoadState('networkidle')
const bench = await measure(page)
async function visit(group: (typeof groups)[0]) {
  await bench.go(pathOf(group))
  await newestOf(group).waitFor()
}
const visits: Awaited<ReturnType<typeof bench.time>>[] = []
for (const group of others.slice(STARTS, STARTS + VISITS)) visits.push(await bench.time(() => visit(group)))
const each = (pick: (times: number[]) => number) =>
  Object.fromEntries(
    (['elapsed', 'work', 'longestFrame'] as const).map(key => [key, pick(visits.map(costs => costs[key]))]),
  )
console.log('Opening a group for the first time, in milliseconds')
console.table({ median: each(median), slowest: each(times => Math.max(...times)) })

console.log('Opening the Find page, in milliseconds')
console.table({
  open: await bench.time(async () => {
    await bench.go('/find')
    await page.locator('.find-section__items > *').first().waitFor()
  }),
})

const composer = page.locator('.message-composer [contenteditable=true]')
async function use(part: number) {
  for (let at = 0; at < SWITCHES * part; at++) await visit(groups[at % Math.min(groups.length, 20)]!)
  await visit(busy)
  for (let at = 0; at < CARDS * part; at++) {
    await page.locator('.chat-window .profile-name').last().click()
    await page.locator('.overlay').waitFor()
    await page.keyboard.press('Escape')
    await page.locator('.overlay').waitFor({ state: 'detached' })
  }
  await composer.click()
  await page.keyboard.type('Hello')
  await page.keyboard.press('Enter')
  const own = page.locator('.message').last()
  for (let at = 0; at < EDITS * part; at++) {
    await own.hover()
    await own.getByRole('button', { name: 'Edit Message' }).click()
    await page.locator('.message--editing .ProseMirror-focused').waitFor()
    await page.keyboard.type('!')
    await page.keyboard.press('Enter')
    await page.locator('.message--editing').waitFor({ state: 'detached' })
  }
  for (let at = 0; at < CUTS * part; at++) {
    site.server.dropConnections()
    await page.waitForTimeout(1500)
  }
  await visit(others[0]!)
  await page.waitForTimeout(2000)
  return bench.memory()
}
console.log('Memory use after a period of use')
console.table({ '6 minutes': await use(0.1), 'another hour': await use(1) })

await site.close()
built.remove()
