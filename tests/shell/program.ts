import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { delimiter, join, resolve } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { beforeAll, onTestFinished, vi } from 'vitest'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { startDisplay } from './display.ts'

const ROOT = join(import.meta.dirname, '../..')
const SOON = { timeout: 20_000, interval: 50 }

export const newFolder = () => mkdtempSync(join(tmpdir(), 'mirevo-program-'))

/** Creates a folder and a virtual display for the programs of a test file, and removes them after its last test. */
export function useProgramFolder() {
  const folder = newFolder()
  beforeAll(async () => {
    const display = await startDisplay()
    vi.stubEnv('DISPLAY', display.name)
    return () => {
      display.stop()
      rmSync(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 })
    }
  })
  return folder
}

/**
 * Starts an HTTPS server in place of the product's hosts. Its CORS header allows only a foreign origin. `seen` lists
 * the `Origin` headers of the requests.
 */
export async function startHost() {
  const folder = newFolder()
  const [key, certificate] = [join(folder, 'key.pem'), join(folder, 'certificate.pem')]
  const names = 'subjectAltName=DNS:localhost,DNS:*.localhost,IP:127.0.0.1'
  const kind = ['-x509', '-newkey', 'ec', '-pkeyopt', 'ec_paramgen_curve:prime256v1', '-nodes', '-days', '2']
  const files = ['-keyout', key, '-out', certificate, '-subj', '/CN=localhost', '-addext', names]
  execFileSync('openssl', ['req', ...kind, ...files], { stdio: 'ignore' })

  const seen: (string | undefined)[] = []
  const server = createServer({ key: readFileSync(key), cert: readFileSync(certificate) }, (request, response) => {
    seen.push(request.headers.origin)
    response.setHeader('Access-Control-Allow-Origin', 'https://somebody.test')
    response.end(JSON.stringify({ path: request.url }))
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const stop = () => {
    server.close()
    server.closeAllConnections()
    rmSync(folder, { recursive: true })
  }
  return { port: (server.address() as AddressInfo).port, certificate, seen, stop }
}

/** Returns the command that runs a script of this repository. */
export const commandFor = (path: string, ...options: string[]) => [
  process.execPath,
  '--import',
  'tsx',
  resolve(ROOT, path),
  ...options,
]

/**
 * Starts the installed program as a user does, with the test page and a browser with a debugging port. `scale` is the
 * number of display pixels per CSS pixel.
 */
export async function startProgram(
  folder: string,
  settings?: NodeJS.ProcessEnv,
  [program, ...args] = commandFor('app/main.ts'),
  scale = 1,
) {
  const bin = join(folder, 'bin')
  mkdirSync(bin, { recursive: true })
  const writeScript = (name: string, line: string) => {
    writeFileSync(join(bin, name), `#!/bin/sh\n${line}\n`, { mode: 0o755 })
    return join(bin, name)
  }
  const opened = join(folder, 'opened')
  writeScript('xdg-open', `echo "$1" >> '${opened}'`)
  const forTests = `--remote-debugging-port=0 --ignore-certificate-errors --force-device-scale-factor=${scale}`
  const profile = join(folder, 'profile')
  const portFile = join(profile, 'DevToolsActivePort')
  rmSync(portFile, { force: true })

  const child = spawn(program!, args, {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: {
      ...process.env,
      PATH: `${bin}${delimiter}${process.env.PATH}`,
      CHROMIUM: writeScript('browser', `exec '${findChromium()}' ${forTests} "$@"`),
      MIREVO_FOLDER: folder,
      MIREVO_PAGE: join(import.meta.dirname, 'page'),
      ...settings,
    },
  })
  onTestFinished(() => void child.kill('SIGKILL'))
  const ended = once(child, 'exit')
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', text => (output += text))

  return {
    child,
    ended,
    output: () => output,
    /** Returns the addresses that were opened in the system's browser. */
    opened: () => readFileSync(opened, 'utf8').trim().split('\n'),
    /** Returns the stored position, size and state of the main window. */
    windowState: () => JSON.parse(readFileSync(join(folder, 'settings.json'), 'utf8'))['windowState.main'],
    browsers: () => processesWith(profile),
    /** Finds a page by its title or, if `name` begins with a slash, by its path. */
    findPage: (name: string): Promise<Page> =>
      vi.waitFor(async () => {
        const port = readFileSync(portFile, 'utf8').split('\n')[0]
        const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
        for (const page of browser.contexts()[0]!.pages())
          if (name === (name.startsWith('/') ? new URL(page.url()).pathname : await page.title())) return page
        await browser.close()
        throw new Error(`No page is called ${name}. The program said:\n${output}`)
      }, SOON),
    async stop() {
      child.kill()
      await ended
    },
  }
}

const processesWith = (argument: string) =>
  readdirSync('/proc')
    .filter(name => {
      try {
        return /^\d+$/.test(name) && readFileSync(`/proc/${name}/cmdline`, 'utf8').includes(argument)
      } catch {
        return false
      }
    })
    .map(Number)
