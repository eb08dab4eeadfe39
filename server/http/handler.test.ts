import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readlinkSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import * as P from '#protocol'
import { type Person, startTestServer, type TestServer } from '../testing.ts'
import { httpHandler } from './handler.ts'

const PNG = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex')
const SVG = Buffer.from(
  '<?xml version="1.0"?>\n<!-- drawn -->\n<svg xmlns="http://www.w3.org/2000/svg"><script>alert(1)</script></svg>',
)

let server: TestServer
let ann: Person
let bob: Person
beforeAll(async () => {
  server = await startTestServer()
  ann = await server.newPerson('Ann')
  bob = await server.newPerson('Bob')
})
afterAll(() => server.close())

async function createAsset(person: Person) {
  const { AssetChange, AssetKind, Image, Vector } = P.Asset
  const asset = new P.Asset.Asset({
    creator: P.Auth.Creator.AccountId(person.accountId),
    kind: AssetKind.Image(Image.Vector(Vector.Svg())),
  })
  const input = new P.Asset.ChangeAssetInput({ assetId: new P.Id.AssetId(0), change: AssetChange.Create(asset) })
  const { change } = await person.call('AssetChangeAsset', input)
  if (!change?.IsOfKind('Create')) throw new Error('No asset was created')
  return { id: change.value.id!.value, uuid: change.value.uuid!.value }
}

const headersOf = ({ requester }: Person, assetId: number) => ({
  MirAccountID: String(requester.identity!.accountId!.value),
  MirAssetID: String(assetId),
  MirDeviceID: String(requester.identity!.deviceId!.value),
  MirEmailID: String(requester.identity!.emailId!.value),
  MirToken: requester.token!.value,
})

function form(bytes: Uint8Array, field = 'file') {
  const body = new FormData()
  body.set(field, new Blob([bytes as Uint8Array<ArrayBuffer>]), '../../anything.html')
  return body
}
const upload = (headers: Record<string, string>, body: BodyInit = form(PNG)) =>
  fetch(`${server.address}/asset`, { method: 'POST', headers, body })
const get = (path: string) => fetch(server.address + path)

describe('uploads', () => {
  test('responds with 201 and then serves the picture in every size', async () => {
    const { id, uuid } = await createAsset(ann)
    expect((await get(`/assets/staging/${uuid}`)).status).toBe(404)
    expect((await upload(headersOf(ann, id))).status).toBe(201)
    for (const size of ['', '_96_96']) {
      const picture = await get(`/assets/staging/${uuid}${size}`)
      expect(picture.headers.get('content-type')).toBe('image/png')
      expect(picture.headers.get('x-content-type-options')).toBe('nosniff')
      expect(Buffer.from(await picture.arrayBuffer())).toEqual(PNG)
    }
  })

  test('prevents an SVG picture from running scripts when it is opened directly', async () => {
    const { id, uuid } = await createAsset(ann)
    expect((await upload(headersOf(ann, id), form(SVG))).status).toBe(201)
    const { headers } = await get(`/assets/staging/${uuid}`)
    expect(headers.get('content-type')).toBe('image/svg+xml')
    expect(headers.get('content-security-policy')).toMatch(/default-src 'none'.*sandbox$/)
  })

  test('doesn’t store rejected uploads', async () => {
    const { id, uuid } = await createAsset(ann)
    const headers = headersOf(ann, id)
    const halfHeaders = { ...headers, 'Content-Type': 'multipart/form-data; boundary=x' }
    const half = (field: string) => `--x\r\nContent-Disposition: form-data; name="${field}"; filename="a"\r\n\r\nabc`
    const refused: [reason: string, status: number, Record<string, string>, BodyInit?][] = [
      ['no headers', 400, {}],
      ['an id that is no number', 400, { ...headers, MirDeviceID: '1e3' }],
      ['a wrong token', 401, { ...headers, MirToken: 'wrong' }],
      ["another's device", 401, { ...headers, MirDeviceID: headersOf(bob, id).MirDeviceID }],
      ["another's asset", 403, headersOf(bob, id)],
      ['an unknown asset', 404, headersOf(ann, 4_000_000)],
      ['a page', 415, headers, form(Buffer.from('<!doctype html><svg>'))],
      ['nothing but comments', 415, headers, form(Buffer.from('<!---->'.repeat(500)))],
      ['more than 20 MB', 413, headers, form(Buffer.concat([PNG, Buffer.alloc(21 * 1024 * 1024)]))],
      ['another field', 400, headers, form(PNG, 'picture')],
      ['no form', 400, headers, 'plain text'],
      ['half a form', 400, halfHeaders, half('file')],
      ['half a form with another field', 400, halfHeaders, half('picture')],
    ]
    for (const [reason, status, sent, body] of refused) {
      const response = await upload(sent, body)
      expect(response.status, reason).toBe(status)
      expect(response.headers.get('access-control-allow-origin'), reason).toBe('*')
    }
    expect((await get(`/assets/staging/${uuid}`)).status).toBe(404)
  })

  test('allows pages from other origins to send the five headers', async () => {
    const { status, headers } = await fetch(`${server.address}/asset`, { method: 'OPTIONS' })
    expect(status).toBe(204)
    const allowed = headers.get('access-control-allow-headers')!.toLowerCase().split(', ')
    expect(allowed).toEqual(expect.arrayContaining(Object.keys(headersOf(ann, 1)).map(name => name.toLowerCase())))
  })
})

describe('files', () => {
  /** Sends the path unchanged, since `fetch` would normalize it. */
  const getRaw = (path: string) =>
    new Promise<{ status?: number; body: string }>((resolve, reject) => {
      const sent = request({ port: server.port, host: '127.0.0.1', path }, response => {
        let body = ''
        response.on('data', chunk => (body += chunk)).on('end', () => resolve({ status: response.statusCode, body }))
      })
      sent.on('error', reject).end()
    })

  test.each([
    '/web/../../package.json',
    '/web/..%2f..%2fpackage.json',
    '/..%5c..%5cpackage.json',
    '//etc/passwd',
    '/web/%00',
    '/%',
    '/assets/staging/..%2f..%2fdata.mdb',
  ])('doesn’t serve a private file at %s', async path => {
    const { status, body } = await getRaw(path)
    expect(status).toBeLessThan(500)
    expect(body).not.toMatch(/"private"|root:/)
  })

  test.each([
    ['/web/notification.wav', 'audio/wav'],
    ['/web/anon.png', 'image/png'],
    ['/media/wave/200w.webp', 'image/webp'],
    ['/icon.svg', 'image/svg+xml'],
  ])('serves %s', async (path, type) => {
    const { status, headers } = await get(path)
    expect([status, headers.get('content-type')]).toEqual([200, type])
  })

  /** Starts a server for the built page in the folder `page`, which is still empty. */
  async function servePage() {
    const page = mkdtempSync(join(tmpdir(), 'mirevo-page-'))
    const http = createServer(httpHandler(server.data, { page }))
    onTestFinished(() => {
      http.closeAllConnections()
      http.close()
      rmSync(page, { recursive: true })
    })
    await new Promise<void>(listening => http.listen(0, '127.0.0.1', listening))
    return { page, address: `http://127.0.0.1:${(http.address() as AddressInfo).port}` }
  }

  test('serves the built page at all of its routes, but not for a missing picture', async () => {
    const { page, address } = await servePage()
    const ask = async (path: string) => {
      const response = await fetch(address + path)
      return [response.status, response.headers.get('content-type'), await response.text()]
    }
    expect((await ask('/'))[2]).toContain('has not been built')
    mkdirSync(join(page, 'assets'))
    writeFileSync(join(page, 'index.html'), 'entry')
    writeFileSync(join(page, 'assets/page.js'), 'script')
    expect(await ask('/group/7/chat?from=mail')).toEqual([200, 'text/html; charset=utf-8', 'entry'])
    expect(await ask('/assets/page.js')).toEqual([200, 'text/javascript; charset=utf-8', 'script'])
    expect((await ask('/web/nothing.png'))[0]).toBe(404)
  })

  test('lets clients cache only files with a hash in their names permanently', async () => {
    const { page, address } = await servePage()
    mkdirSync(join(page, 'assets'))
    const keptFor = async (name: string) => {
      writeFileSync(join(page, name), 'content')
      return (await fetch(`${address}/${name}`)).headers.get('cache-control')
    }
    expect(await keptFor('assets/index-Dl_x-4yA.js')).toContain('immutable')
    expect(await keptFor('assets/page.js')).toBe('no-cache')
    expect(await keptFor('index.html')).toBe('no-cache')
    expect((await fetch(`${address}/groups/7/index-Dl_x-4yA.js`)).headers.get('cache-control')).toBe('no-cache')
  })

  test.each([
    ['gzip, deflate, br', 'br'],
    ['gzip;q=1.0, br;q=0', 'gzip'],
    ['identity', null],
  ])('sends texts to clients that accept %s with the encoding %s', async (accepted, encoding) => {
    const { page, address } = await servePage()
    for (const text of ['one script '.repeat(50), 'a newer one '.repeat(50)]) {
      writeFileSync(join(page, 'page.js'), text)
      utimesSync(join(page, 'page.js'), new Date(), text.length)
      const response = await fetch(`${address}/page.js`, { headers: { 'Accept-Encoding': accepted } })
      expect(response.headers.get('content-encoding')).toBe(encoding)
      expect(response.headers.get('vary')).toContain('Accept-Encoding')
      expect(await response.text()).toBe(text)
    }
  })

  test('serves the SVG of a picture to browsers that accept SVG', async () => {
    const typeFor = async (accept: string) =>
      (await fetch(`${server.address}/web/mascot.png`, { headers: { accept } })).headers.get('content-type')
    expect(await typeFor('image/avif,image/svg+xml,image/*,*/*;q=0.8')).toBe('image/svg+xml')
    expect(await typeFor('*/*')).toBe('image/png')
  })

  const OPEN = '/proc/self/fd'
  test.runIf(existsSync(OPEN))('closes the file when a download is interrupted', async () => {
    const { page, address } = await servePage()
    const film = join(page, 'film.webp')
    writeFileSync(film, Buffer.alloc(30_000_000))
    const isOpen = () =>
      readdirSync(OPEN).some(file => existsSync(join(OPEN, file)) && readlinkSync(join(OPEN, file)) === film)

    const download = request(`${address}/film.webp`).on('error', () => {})
    await new Promise(begun => download.once('response', begun).end())
    expect(isOpen()).toBe(true)
    download.destroy()
    await vi.waitFor(() => expect(isOpen()).toBe(false))
  })
})

test('shows mails as text, and only to the server’s own pages', async () => {
  const link = '/activate?email=eve%40example.org&token=1'
  const mail = { to: 'Eve@example.org', subject: '<img src=x>', text: 'Hello', link, sent: Date.now() }
  server.data.transaction(() => void server.data.mails.put(server.data.nextId('mail'), mail))
  const json = await get('/mail.json?to=eve@example.org')
  expect(await json.json()).toEqual([mail])
  expect(json.headers.get('access-control-allow-origin')).toBeNull()
  const page = await (await get('/mail')).text()
  expect(page).toContain('&lt;img src=x&gt;')
  expect(page).toContain('href="/activate?email=eve%40example.org&amp;token=1"')
})

test('includes the requested host in the status file', async () => {
  const statuses = (await (await get('/statuses.json?cache-bust=1')).json()) as Record<string, { status: string }>
  expect(statuses[`127.0.0.1:${server.port}`]?.status).toBe('success')
})

test.each([
  ['127.0.0.1:1', undefined, true],
  ['localhost', 'http://127.0.0.1:5173', true],
  ['[::1]:4760', 'https://app.mirevo.localhost', true],
  ['mail.example', undefined, false],
  ['localhost.example', undefined, false],
  ['127.0.0.1', 'https://page.example', false],
  ['127.0.0.1', 'https://localhost.example', false],
  ['127.0.0.1', 'null', false],
])('allows access to mails and the socket for host %s and origin %s: %s', async (host, origin, opens) => {
  const headers = { Host: host, ...(origin && { Origin: origin }) }
  const status = await new Promise(resolve =>
    request({ port: server.port, host: '127.0.0.1', path: '/mail.json', headers }, response => {
      response.resume()
      resolve(response.statusCode)
    }).end(),
  )
  expect(status).toBe(opens ? 200 : 403)
  const socket = new WebSocket(`ws://127.0.0.1:${server.port}/torvel`, { headers })
  const opened = await new Promise(resolve =>
    socket.once('open', () => resolve(true)).once('error', () => resolve(false)),
  )
  socket.terminate()
  expect(opened).toBe(opens)
})
