/** Part of `npm run bench`: a group's chat in a real browser. */
import { openSite } from '../page/browser.ts'
import { buildPage } from '../page/build.ts'
import { openGroupChat } from '../page/groupChat.ts'
import { measure } from './measure.ts'

const MESSAGES = 10_000
/** How many one of the two people writes before the other does. */
const RUN = 10
const SWITCHES = 200
const LETTERS = 200
const ON_SCREEN = 200

const built = await buildPage()
const site = await openSite({ page: built.folder })
const long = await openGroupChat(site)
for (let first = 0; first < MESSAGES; first += RUN) {
  const writer = (first / RUN) % 2 ? long.owner : long.member
  await Promise.all(Array.from({ length: RUN }, (_, at) => long.write(writer, `Number ${first + at}`)))
}

const { page } = await site.openAs(long.owner)
page.setDefaultTimeout(300_000)
const bench = await measure(page)
const message = (id: number) => page.locator(`.message[data-message-id="${id}"]`)
const newest = message(MESSAGES - 1)
const composer = page.locator('.message-composer [contenteditable=true]')
const toNewest = () => page.locator('.chat-window-structure__messages-window').evaluate(el => el.scrollTo(0, 0))

await page.locator('.dock').waitFor()
console.log(`A group with ${MESSAGES} messages: how long each step takes, and its longest time without a new picture`)
console.table({
  'open it': await bench.time(async () => {
    await bench.go(long.path)
    await newest.waitFor()
  }),
  'go to its first message': await bench.time(async () => {
    await bench.go(`${long.path}?message=0`)
    await message(0).waitFor()
  }),
  'scroll back to the newest': await bench.time(toNewest),
})

await page.goto(long.path)
await newest.waitFor()
while ((await page.locator('.message').count()) < ON_SCREEN) {
  await page.locator('.chat-window-structure__messages-window').evaluate(el => el.scrollTo(0, -el.scrollHeight))
  await page.waitForTimeout(100)
}
await toNewest()
await composer.click()
console.log(
  `A letter typed with ${await page.locator('.message').count()} messages in the page, in milliseconds of work`,
)
console.table({
  letter: await bench.work(LETTERS, () => page.keyboard.type('a'.repeat(LETTERS), { delay: 20 })),
})

const short = await openGroupChat(site, [long.owner, long.member])
await short.write(short.member, 'Hello')
async function switchGroups(times: number) {
  for (let time = 0; time < times; time += 2) {
    await bench.go(short.path)
    await page.getByText('Hello', { exact: true }).waitFor()
    await bench.go(long.path)
    await newest.waitFor()
  }
  return bench.contents()
}
console.log('What is in memory after opening groups')
console.table({ '10 times': await switchGroups(10), [`${SWITCHES} times more`]: await switchGroups(SWITCHES) })

await site.close()
built.remove()
