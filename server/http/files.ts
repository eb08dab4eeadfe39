import { createReadStream, readdirSync, statSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, sep } from 'node:path'
import { pipeline } from 'node:stream'
import { compressed, encodingFor } from './compressed.ts'

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wav': 'audio/wav',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

const TEXTS = ['.css', '.html', '.js', '.json', '.svg']

/**
 * Returns a function that serves the files of a folder. It looks up the requested name in a list of existing files and
 * never builds a path from it, so files outside the folder can't be requested. The content of files that match
 * `lasting` never changes.
 */
export function folder(path: string, { lasting }: { lasting?: RegExp } = {}) {
  const list = () => {
    try {
      const names = readdirSync(path, { recursive: true, encoding: 'utf8' })
      return new Map(names.map(name => [`/${name.split(sep).join('/')}`, join(path, name)]))
    } catch {
      return new Map<string, string>()
    }
  }
  let files = list()

  /** Returns the SVG of a PNG, which is much smaller, if it exists and the client accepts it. */
  function drawingOf(name: string, { headers }: IncomingMessage) {
    const drawing = name.replace(/\.png$/, '.svg')
    return headers.accept?.includes('image/svg+xml') && files.has(drawing) ? drawing : name
  }

  /** Sends a file. Returns whether it exists. */
  return function send(asked: string, request: IncomingMessage, response: ServerResponse) {
    if (!files.has(asked)) files = list()
    const name = drawingOf(asked, request)
    const file = files.get(name)
    const stats = file === undefined ? undefined : statSync(file, { throwIfNoEntry: false })
    if (!file || !stats?.isFile()) return false
    const changed = stats.mtime.toUTCString()
    response.setHeader('Cache-Control', lasting?.test(name) ? 'max-age=31536000, immutable' : 'no-cache')
    response.setHeader('Last-Modified', changed)
    response.setHeader('Vary', 'Accept, Accept-Encoding')
    if (request.headers['if-modified-since'] === changed) {
      response.writeHead(304).end()
      return true
    }
    const type = extname(file)
    response.setHeader('Content-Type', TYPES[type] ?? 'application/octet-stream')
    const encoding = TEXTS.includes(type) ? encodingFor(request.headers['accept-encoding']) : undefined
    if (encoding) {
      compressed(file, stats.mtimeMs, encoding).then(
        bytes => response.writeHead(200, { 'Content-Encoding': encoding, 'Content-Length': bytes.length }).end(bytes),
        () => response.destroy(),
      )
      return true
    }
    response.writeHead(200, { 'Content-Length': stats.size })
    // Also closes the file when the client disconnects during the download.
    pipeline(createReadStream(file), response, () => {})
    return true
  }
}
