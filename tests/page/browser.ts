/** Opens the built page in a real browser, connected to a test server. */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { RunOptions } from 'axe-core'
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, inject } from 'vitest'
import type { CallName } from '#server/calls/handler.ts'
import { refuse } from '#server/refusal.ts'
import { digestOf, PASSWORD, type Person, signInInput, startTestServer } from '#server/testing.ts'
import * as P from '#protocol'
import { seriousViolations } from '#ui/showcase/accessibility.ts'
import { accentPalette } from '#ui/kit/accent/derive.ts'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'

export const BROWSER_ARGS = [
  '--disable-gpu',
  '--disable-quic',
  '--disable-background-networking',
  '--disable-component-update',
]

export type Site = Awaited<ReturnType<typeof openSite>>

/** Starts a site for the tests of a file, and resets its simulated server faults after each test. */
export function useSite(options?: Parameters<typeof openSite>[0]) {
  const site = {} as Site
  beforeAll(async () => void Object.assign(site, await openSite({ page: inject('page'), ...options })), 60_000)
  afterEach(() => site.resetFaults?.())
  afterAll(() => site.close?.(), 30_000)
  return site
}

export async function openSite(options: Parameters<typeof startTestServer>[0] = {}) {
  const server = await startTestServer({ faults: {}, ...options })
  const browser = await chromium.launch({ executablePath: findChromium(), args: BROWSER_ARGS })

  /**
   * Opens a page in a new browser context, without a session unless `secrets` has one. `consoleErrors` lists its errors,
   * including uncaught ones.
   */
  async function open(path = '/', { secrets = {}, ...options }: OpenOptions = {}) {
    const context = await browser.newContext({
      baseURL: server.address,
      viewport: { width: 1280, height: 800 },
      // The tests expect English dates, whatever the language of the machine.
      locale: 'en-US',
      ...options,
    })
    await context.addInitScript(installSecretStore, secrets)
    const page = await context.newPage()
    page.setDefaultTimeout(10_000)
    const consoleErrors: string[] = []
    page.on('pageerror', error => consoleErrors.push(String(error)))
    page.on('console', message => {
      if (message.type() === 'error') consoleErrors.push(message.text())
    })
    await page.goto(path)
    return Object.assign(page, { consoleErrors })
  }
  return {
    server,
    open,
    /** Opens a page with a signed-in user. `person` is the same account on another device. */
    async openAs(person: Person | string, path = '/', options: BrowserContextOptions = {}) {
      const who = typeof person === 'string' ? await server.newPerson(person) : person
      const page = await open(path, { ...options, secrets: await secretsOf(who) })
      return { page, person: who }
    },
    /** Makes the server refuse each call of this kind, with a message for the user. */
    refuse(refused: CallName, message: string) {
      server.faults.response = call => (call === refused ? { refuse: refuse.withUserMessage(message) } : undefined)
    },
    /** Ends all simulated faults of the server's responses. */
    resetFaults() {
      server.faults.response = undefined
    },
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

interface OpenOptions extends BrowserContextOptions {
  secrets?: Record<string, string>
}

/** Replaces the desktop shell's secret store. It survives a reload, and each browser context has its own. */
function installSecretStore(initial: Record<string, string>) {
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

/** Signs in on a new device, and returns the secrets that a page would have stored there. */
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

/** Fills in form fields, keyed by the beginnings of their labels. */
export async function fillIn(page: Page, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(new RegExp(`^${label}`)).fill(text)
}

/** Fills in and submits the form of the page `/signIn`. */
export async function signIn(page: Page, address: string, password: string) {
  await fillIn(page, { 'Email Address': address, Password: password })
  await page.keyboard.press('Enter')
}

/** Creates the data of a drop or paste: an image of 300 by 200 pixels for each MIME type. */
export const createDataTransfer = (page: Page, ...types: string[]) =>
  page.evaluateHandle(async given => {
    const canvas = new OffscreenCanvas(300, 200)
    canvas.getContext('2d')!.fillRect(100, 50, 100, 100)
    const picture = await canvas.convertToBlob()
    const transfer = new DataTransfer()
    for (const type of given) transfer.items.add(new File([picture], 'picture', { type }))
    return transfer
  }, types)

/** Pastes an image at the caret. */
export const pastePicture = async (page: Page) =>
  page.evaluate(
    clipboardData => {
      document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
    },
    await createDataTransfer(page, 'image/png'),
  )

/** Counts the records of a table in the page's IndexedDB. */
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
export const pathOf = (page: Page) => new URL(page.url()).pathname

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Returns the serious accessibility problems of the page: the violated rules, with the elements that violate them. */
export async function findAccessibilityViolations(page: Page, options: RunOptions = {}) {
  await page.evaluate(axe)
  const run = (given: RunOptions) => (globalThis as any).axe.run({ resultTypes: ['violations'], ...given })
  return seriousViolations((await page.evaluate(run, options)).violations)
}

/** Replaces the accent color of all elements that have one. */
export const setAccent = (page: Page, accent: string, dark: boolean) =>
  page.evaluate(
    palette => {
      for (const region of document.querySelectorAll<HTMLElement>('[style*="--ui-primary"]'))
        for (const [name, color] of Object.entries(palette)) region.style.setProperty(name, color)
    },
    accentPalette(accent, { dark, mobile: false, neutral: false }),
  )
