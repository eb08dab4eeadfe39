/** For tests of the whole page: as it is built, in a real browser, against a server of its own. */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { RunOptions } from 'axe-core'
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, inject } from 'vitest'
import type { CallName } from '#server/calls/handler.ts'
import { refuse } from '#server/refusal.ts'
import { digestOf, PASSWORD, type Person, signInInput, startTestServer } from '#server/testing.ts'
import * as P from '#protocol'
import { barriersIn } from '#ui/showcase/barriers.ts'
import { accentPalette } from '#ui/kit/accent/derive.ts'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'

export const quiet = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
]

export type Site = Awaited<ReturnType<typeof openSite>>

/** The site of a test file: there before its first test, gone after the last. A test leaves no refusals to the next. */
export function useSite(options?: Parameters<typeof openSite>[0]) {
  const site = {} as Site
  beforeAll(async () => void Object.assign(site, await openSite({ page: inject('page'), ...options })), 60_000)
  afterEach(() => site.accept?.())
  afterAll(() => site.close?.(), 30_000)
  return site
}

export async function openSite(options: Parameters<typeof startTestServer>[0] = {}) {
  const server = await startTestServer({ faults: {}, ...options })
  const browser = await chromium.launch({ executablePath: findChromium(), args: quiet })

  /** A browser of a visitor's own, without a session unless it gets secrets. `problems` is what its console reported. */
  async function open(path = '/', { secrets = {}, ...given }: Visit = {}) {
    const context = await browser.newContext({
      baseURL: server.address,
      viewport: { width: 1280, height: 800 },
      // The tests read dates as English writes them, whatever language the machine speaks.
      locale: 'en-US',
      ...given,
    })
    await context.addInitScript(keepSecrets, secrets)
    const page = await context.newPage()
    page.setDefaultTimeout(10_000)
    const problems: string[] = []
    page.on('pageerror', error => problems.push(String(error)))
    page.on('console', message => {
      if (message.type() === 'error') problems.push(message.text())
    })
    await page.goto(path)
    return Object.assign(page, { problems })
  }
  return {
    server,
    open,
    /** The page of somebody who is signed in. `person` is the same account at another device. */
    async openAs(person: Person | string, path = '/', given: BrowserContextOptions = {}) {
      const who = typeof person === 'string' ? await server.newPerson(person) : person
      const page = await open(path, { ...given, secrets: await secretsOf(who) })
      return { page, person: who }
    },
    /** From now on the server answers a call only with a sentence for the user. */
    refuse(refused: CallName, sentence: string) {
      server.faults.reply = call => (call === refused ? { refuse: refuse.told(sentence) } : undefined)
    },
    /** Ends what the server was told to do with its replies. */
    accept() {
      server.faults.reply = undefined
    },
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

interface Visit extends BrowserContextOptions {
  secrets?: Record<string, string>
}

/** Stands for the desktop shell's key store. It outlives a reload, and belongs to one visitor. */
function keepSecrets(initial: Record<string, string>) {
  const KEY = 'test-secrets'
  const vault = {
    async load() {
      return JSON.parse(localStorage.getItem(KEY) ?? JSON.stringify(initial))
    },
    async save(name: string, secret: string | null) {
      const { [name]: _, ...others } = await vault.load()
      localStorage.setItem(KEY, JSON.stringify(secret === null ? others : { ...others, [name]: secret }))
    },
  }
  Object.assign(globalThis, { shellSecrets: vault })
}

/** Signs in at a new device, and gives what a page there would have kept. */
async function secretsOf({ client, address }: Person) {
  const kind = P.Account.SignInKind.Password(digestOf(PASSWORD))
  const { identity, token } = await client.call('AccountSignIn', signInInput(address, kind))
  const { accountId, deviceId, emailId } = identity!
  const requester = {
    accountId: accountId!.value,
    deviceId: deviceId!.value,
    emailId: emailId!.value,
    token: token!.value,
  }
  return { requester: JSON.stringify(requester) }
}

/** Writes into the fields of a form, which are found by how their labels begin. */
export async function fillIn(page: Page, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(new RegExp(`^${label}`)).fill(text)
}

/** Sends the form of the page `/signIn`. */
export async function signIn(page: Page, address: string, password: string) {
  await fillIn(page, { 'Email Address': address, Password: password })
  await page.keyboard.press('Enter')
}

/** What one drops or pastes: a picture of 300 by 200 pixels for each of these types. */
export const transferOf = (page: Page, ...types: string[]) =>
  page.evaluateHandle(async given => {
    const canvas = new OffscreenCanvas(300, 200)
    canvas.getContext('2d')!.fillRect(100, 50, 100, 100)
    const picture = await canvas.convertToBlob()
    const transfer = new DataTransfer()
    for (const type of given) transfer.items.add(new File([picture], 'picture', { type }))
    return transfer
  }, types)

/** Pastes a picture where the caret is. */
export const pastePicture = async (page: Page) =>
  page.evaluate(
    clipboardData => {
      document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
    },
    await transferOf(page, 'image/png'),
  )

/** How many records a table of the page's own databases has. */
export const countRecords = (page: Page, database: string, table: string) =>
  page.evaluate(
    async names => {
      const done = <T>(request: IDBRequest<T>) =>
        new Promise<T>(resolve => request.addEventListener('success', () => resolve(request.result)))
      const opened = await done(indexedDB.open(names.database))
      return done(opened.transaction(names.table).objectStore(names.table).count())
    },
    { database, table },
  )
/** What stands in the page's address behind the host. */
export const pathOf = (page: Page) => new URL(page.url()).pathname

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** What an accessibility check finds in the page, as rules with the elements that break them. */
export async function findBarriers(page: Page, options: RunOptions = {}) {
  await page.evaluate(axe)
  const run = (given: RunOptions) => (globalThis as any).axe.run({ resultTypes: ['violations'], ...given })
  return barriersIn((await page.evaluate(run, options)).violations)
}

/** Colours whatever has an accent with another one. */
export const setAccent = (page: Page, accent: string, dark: boolean) =>
  page.evaluate(
    palette => {
      for (const region of document.querySelectorAll<HTMLElement>('[style*="--ui-primary"]'))
        for (const [name, color] of Object.entries(palette)) region.style.setProperty(name, color)
    },
    accentPalette(accent, { dark, mobile: false, neutral: false }),
  )
