/** Part of `npm run bench`: text layout of a look, in a real browser. */
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build, type Rollup } from 'vite'
import type { cachedTextLayout } from '#ui/look/text/cachedTextLayout.ts'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { measure } from './measure.ts'

declare const look: { cachedTextLayout: typeof cachedTextLayout }
declare const given: string[]

const ROUNDS = 15
const SYLLABLES = ['ka', 'mo', 'ri', 'ten', 'sul', 'a', 'ber', 'in', 'dor', 'e', 'fli', 'gu']

let seed = 7
const random = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit
const list = (length: number, make: () => string) => Array.from({ length }, make)
const word = () => list(1 + random(3), () => SYLLABLES[random(SYLLABLES.length)]!).join('')
const words = (length: number) => list(length, word).join(' ')
const short = list(500, () => `<p>${words(12)}</p>`)
const long = [`<p>${words(5000).slice(0, 20_000)}</p>`]

const otherWidths = Array.from({ length: 10 }, (_, at) => 190 - at)
const steps: [string, string[], number[]][] = [
  ['500 texts of 12 words', short, [200]],
  ['the same at another width', short, [150]],
  ['the same at ten more widths, time per width', short, otherWidths],
  ['a text of 20,000 letters', long, [200]],
  ['the same at another width', long, [150]],
]

const [built] = (await build({
  configFile: false,
  logLevel: 'warn',
  build: {
    write: false,
    lib: {
      entry: join(import.meta.dirname, '../../ui/look/text/cachedTextLayout.ts'),
      formats: ['iife'],
      name: 'look',
    },
  },
})) as Rollup.RollupOutput[]
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--disable-gpu'] })

const work = steps.map((): number[] => [])
for (let round = 0; round < ROUNDS; round++) {
  // A new page has no cached measurements or compiled code.
  const page = await browser.newPage()
  await page.addScriptTag({ content: built!.output[0].code })
  const bench = await measure(page)
  for (const [at, [, texts, widths]] of steps.entries()) {
    await page.evaluate(given => void Object.assign(globalThis, { given }), texts)
    const { work: spent } = await bench.work(widths.length, () =>
      page.evaluate(all => {
        for (const width of all) for (const text of given) look.cachedTextLayout(text, width)
      }, widths),
    )
    work[at]!.push(spent)
  }
  await page.close()
}
await browser.close()

console.log('Text layout of a look in a new page: main thread time, in milliseconds')
console.table(
  steps.map(([name], at) => {
    const sorted = work[at]!.toSorted((a, b) => a - b)
    return { name, best: sorted[0], median: sorted[ROUNDS >> 1] }
  }),
)
