/** Part of `npm run bench`: a group's chat in a real browser. */
import type { Person } from '#server/testing.ts'
import { openSite } from '../page/browser.ts'
import { buildPage } from '../page/build.ts'
import { openGroupChat } from '../page/groupChat.ts'
import { measure } from './measure.ts'

const MESSAGES = 10_000
/** Number of consecutive messages by one author, for each of the two chats. */
const RUNS = [10, MESSAGES]
const SWITCHES = 200
const LETTERS = 200
const ON_SCREEN = 200
const MIXED = 2000

const built = await buildPage()
const site = await openSite({ page: built.folder })
const people: [Person, Person] = [await site.server.newPerson('Ada'), await site.server.newPerson('Ben')]
const [owner] = people
const chats = []
for (const run of RUNS) {
  const chat = await openGroupChat(site, people)
  for (let first = 0; first < MESSAGES; first += 10) {
    const writer = people[(Math.floor(first / run) + 1) % 2]!
    await Promise.all(Array.from({ length: 10 }, (_, at) => chat.write(writer, `Number ${first + at}`)))
  }
  chats.push(chat)
}
const [long] = chats as [(typeof chats)[0]]

const { page } = await site.openAs(owner)
page.setDefaultTimeout(300_000)
const bench = await measure(page)
const message = (id: number) => page.locator(`.message[data-message-id="${id}"]`)
const newest = message(MESSAGES - 1)
const composer = page.locator('.message-composer [contenteditable=true]')
const messagesWindow = page.locator('.chat-window-structure__messages-window')
const toNewest = () => messagesWindow.evaluate(el => el.scrollTo(0, 0))
/** Scrolls to the oldest message just long enough to load one more page of messages. */
const loadOlder = () =>
  messagesWindow.evaluate(async el => {
    el.scrollTo(0, -el.scrollHeight)
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    el.scrollTo(0, 0)
  })

await page.locator('.dock').waitFor()
// Waits until the page has also loaded the code that users need next.
await page.waitForLoadState('networkidle')
for (const [at, { path }] of chats.entries()) {
  console.log(`Chat with ${MESSAGES} messages, ${RUNS[at]} in a row by the same author: milliseconds per step`)
  console.table({
    'open the chat': await bench.time(async () => {
      await bench.go(path)
      await newest.waitFor()
    }),
    'go to the first message': await bench.time(async () => {
      await bench.go(`${path}?message=0`)
      await message(0).waitFor()
    }),
    'scroll back to the newest message': await bench.time(toNewest),
  })
}

await page.goto(long.path)
await newest.waitFor()
while ((await page.locator('.message').count()) < ON_SCREEN) {
  await loadOlder()
  await page.waitForTimeout(500)
}
await composer.click()
console.log(
  `Typing a letter with ${await page.locator('.message').count()} messages in the page: main thread time, in milliseconds`,
)
console.table({
  letter: await bench.work(LETTERS, () => page.keyboard.type('a'.repeat(LETTERS), { delay: 20 })),
})

await toNewest()
const NOTCHES = 100
const end = () => composer.evaluate(el => el.getBoundingClientRect().top)
await messagesWindow.hover()
const mixed = await openGroupChat(site, people)
for (let at = 0; at < MIXED; at++)
  await mixed.write(people[(at >> 2) % 2]!, `Number ${at} and so on `.repeat(1 + ((at * 7) % 30)))
await bench.go(mixed.path)
await page
  .getByText(`Number ${MIXED - 1} `)
  .first()
  .waitFor()
const start = await end()
const scrolling = await bench.work(NOTCHES, async () => {
  for (let notch = 0; notch < NOTCHES; notch++) {
    await page.mouse.wheel(0, -120)
    await page.waitForTimeout(50)
  }
})
console.log(
  `Wheel scrolling in a chat with ${MIXED} messages of mixed length: pixels, and main thread milliseconds per notch`,
)
console.table({
  [`${NOTCHES} notches`]: {
    expectedPixels: NOTCHES * 120,
    scrolledPixels: Math.round((await end()) - start),
    ...scrolling,
  },
})

const short = await openGroupChat(site, people)
await short.write(short.member, 'Hello')
async function switchGroups(times: number) {
  for (let time = 0; time < times; time += 2) {
    await bench.go(short.path)
    await page.getByText('Hello', { exact: true }).waitFor()
    await bench.go(long.path)
    await newest.waitFor()
  }
  return bench.memory()
}
console.log('Memory use after switching between two groups')
console.table({ '10 times': await switchGroups(10), [`${SWITCHES} times more`]: await switchGroups(SWITCHES) })

await site.close()
built.remove()
