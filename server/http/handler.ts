import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { contentPolicy } from '#app/contentPolicy.ts'
import type { Data } from '../data/data.ts'
import { debugAccountIds } from '../people/people.ts'
import { folder } from './files.ts'
import { mailPage, mailsTo } from './mail.ts'
import { isLocalRequest } from './localRequest.ts'
import { htmlPage } from './html.ts'
import { upload } from './upload.ts'

const ROOT = join(import.meta.dirname, '../..')
/**
 * Paths that contain only media and assets. For a missing file there, the server responds with 404 instead of the page.
 */
const MEDIA = /^\/(?:web|media|icons|assets)\//
/** UUID or UUID_HEIGHT_WIDTH. Every size gets the original picture. */
const UPLOADED = /^\/assets\/staging\/([\da-f-]{36})(?:_\d+_\d+)?$/
/** Files from the build whose names contain a hash of their content. */
const HASHED = /^\/assets\/.+-[\w-]{8}\.\w+$/
const NO_PAGE = htmlPage(
  'The server is running',
  'The page has not been built yet. Run <code>npm run build</code>, then reload. Emails from the server are in its <a href="/mail">mailbox</a>.',
)

/** Returns the handler for all HTTP requests: uploads, pictures, mails, the service's status and the built page. */
export function httpHandler(data: Data, options: { page?: string } = {}) {
  const sendPublicFile = folder(join(ROOT, 'public'))
  const sendPageFile = folder(options.page ?? join(ROOT, 'dist/page'), { lasting: HASHED })

  function get(url: URL, request: IncomingMessage, response: ServerResponse) {
    const path = decodeURIComponent(url.pathname)
    const respond = (type: string, body: string | Uint8Array, status = 200) =>
      response.writeHead(status, { 'Content-Type': type }).end(body)

    // Mails contain links that sign a user in, so pages from other origins must not read them.
    if (path === '/mail') return respond('text/html; charset=utf-8', mailPage(data))
    if (path === '/mail.json')
      return respond('application/json', JSON.stringify(mailsTo(data, url.searchParams.get('to'))))

    if (path === '/folder.txt') return respond('text/plain', data.folderId)
    if (path === '/settings.json') return respond('application/json', JSON.stringify(pageSettings(data, request)))
    if (path === '/statuses.json') {
      response.setHeader('Access-Control-Allow-Origin', '*')
      return respond('application/json', JSON.stringify(statuses(request)))
    }
    if (MEDIA.test(path)) response.setHeader('Access-Control-Allow-Origin', '*')
    else response.setHeader('Content-Security-Policy', pagePolicy(request))
    const uuid = UPLOADED.exec(path)?.[1]
    const picture = uuid && data.pictures.get(uuid)
    if (picture) {
      response.setHeader('Cache-Control', 'max-age=3600')
      // A picture that is opened directly is a document, and an SVG may contain scripts.
      response.setHeader('Content-Security-Policy', "default-src 'none'; style-src 'unsafe-inline'; sandbox")
      return respond(picture.type, picture.bytes)
    }
    if (sendPublicFile(path, request, response) || sendPageFile(path, request, response)) return
    if (MEDIA.test(path)) return respond('text/plain', 'File not found.', 404)
    if (!sendPageFile('/index.html', request, response)) respond('text/html; charset=utf-8', NO_PAGE)
  }

  return async (request: IncomingMessage, response: ServerResponse) => {
    response.setHeader('X-Content-Type-Options', 'nosniff')
    if (!isLocalRequest(request))
      return response
        .writeHead(403, { 'Content-Type': 'text/plain' })
        .end('This server only accepts requests from its own machine.')
    const address = `http://server${request.url}`
    try {
      if (!URL.canParse(address)) throw new URIError()
      const url = new URL(address)
      if (url.pathname === '/asset') await upload(data, request, response)
      else if (request.method === 'GET' || request.method === 'HEAD') get(url, request, response)
      else response.writeHead(405, { Allow: 'GET, HEAD' }).end()
    } catch (error) {
      const status = error instanceof URIError ? 400 : 500
      if (status === 500) console.error('A request failed:', error)
      if (!response.headersSent) response.writeHead(status)
      response.end()
    }
  }
}

/** Returns the settings that connect a page in a browser to this server. */
function pageSettings(data: Data, { headers: { host } }: IncomingMessage) {
  return { webHost: host, assetHost: host, gifHost: host, secure: false, debugAccountIds: debugAccountIds(data) }
}

function pagePolicy({ headers: { host = 'localhost' } }: IncomingMessage) {
  return contentPolicy({ webHosts: [host], assetHost: host, gifHost: host })
}

/** Returns the data for the status banner, with an entry for each name of this server. */
function statuses(request: IncomingMessage) {
  const host = request.headers.host ?? 'localhost'
  const fine = { status: 'success', heading: 'Everything is working', body: 'Mirevo is available.' }
  return Object.fromEntries([host, host.replace(/:\d+$/, ''), 'localhost'].map(name => [name, fine]))
}
