import { readFile } from 'node:fs/promises'
import { basename, dirname, extname, join, relative, resolve } from 'node:path'
import type { PlatformOptions } from '../platform.ts'
import type { Session } from './devtools.ts'

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

async function readPage(folders: string[], path: string) {
  for (const folder of folders) {
    const file = resolve(join(folder, path))
    if (relative(folder, file).startsWith('..')) continue
    const body = await readFile(file).catch(() => undefined)
    if (body) return { body, type: TYPES[extname(file)] ?? 'application/octet-stream' }
  }
  return undefined
}

function decode(path: string) {
  try {
    return decodeURIComponent(path)
  } catch {
    return path
  }
}

/**
 * Resource types of requests for documents. Before the browser returns the content of a loaded picture, it requests the
 * document again as 'Other'.
 */
const DOCUMENT_TYPES = ['Document', 'Other']

/**
 * Responds to a request to the shell's own origin, which has no server. Documents at unknown paths get the entry
 * document.
 */
export async function serveFile(
  page: Session,
  { pages, icon }: Pick<PlatformOptions, 'pages' | 'icon'>,
  paused: Record<string, any>,
) {
  const path = decode(new URL(paused.request.url).pathname)
  const found =
    (path === '/favicon.ico' ? await readPage([dirname(icon)], basename(icon)) : undefined) ??
    (await readPage(pages.folders, path)) ??
    (DOCUMENT_TYPES.includes(paused.resourceType) ? await readPage(pages.folders, 'index.html') : undefined)
  const response = {
    requestId: paused.requestId,
    responseCode: found ? 200 : 404,
    responseHeaders: found && [
      { name: 'Content-Type', value: `${found.type}${/^text|json/.test(found.type) ? '; charset=utf-8' : ''}` },
      { name: 'Cache-Control', value: 'no-store' },
      { name: 'Content-Security-Policy', value: pages.policy },
    ],
    body: found?.body.toString('base64'),
  }
  // The page may have closed in the meantime.
  await page.send('Fetch.fulfillRequest', response).catch(() => {})
}
