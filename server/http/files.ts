import { createReadStream, readdirSync, statSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, sep } from 'node:path'
import { pipeline } from 'node:stream'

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

/**
 * Delivers the files of a folder. An asked name is looked up among those that are there and never made into a path,
 * so nothing outside the folder can be reached.
 */
export function folder(path: string) {
  const list = () => {
    try {
      const names = readdirSync(path, { recursive: true, encoding: 'utf8' })
      return new Map(names.map(name => [`/${name.split(sep).join('/')}`, join(path, name)]))
    } catch {
      return new Map<string, string>()
    }
  }
  let files = list()

  /** Whether there was such a file. */
  return function send(name: string, request: IncomingMessage, response: ServerResponse) {
    if (!files.has(name)) files = list()
    const file = files.get(name)
    const stats = file === undefined ? undefined : statSync(file, { throwIfNoEntry: false })
    if (!file || !stats?.isFile()) return false
    const changed = stats.mtime.toUTCString()
    response.setHeader('Cache-Control', 'no-cache')
    response.setHeader('Last-Modified', changed)
    if (request.headers['if-modified-since'] === changed) {
      response.writeHead(304).end()
      return true
    }
    response.writeHead(200, {
      'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
      'Content-Length': stats.size,
    })
    // Closes the file also when the receiver leaves in between.
    pipeline(createReadStream(file), response, () => {})
    return true
  }
}
