import type { IncomingMessage, ServerResponse } from 'node:http'
import busboy from 'busboy'
import { checkRequester } from '../credentials.ts'
import type { Data, Picture } from '../data/data.ts'
import { Refusal } from '../refusal.ts'
import { pictureType } from './pictureType.ts'

const MAX_BYTES = 20 * 1024 * 1024
const HEADERS = ['MirAccountID', 'MirAssetID', 'MirDeviceID', 'MirEmailID', 'MirToken'] as const

class UploadError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message)
  }
}

/**
 * `POST /asset`: stores the file of an asset that the caller has just created. Clients treat only status 201 as a
 * success.
 */
export async function upload(data: Data, request: IncomingMessage, response: ServerResponse) {
  // Callers are identified by headers, not by cookies, so any page on this machine may send requests.
  response.setHeader('Access-Control-Allow-Origin', '*')
  if (request.method === 'OPTIONS') {
    response.setHeader('Access-Control-Allow-Methods', 'POST')
    response.setHeader('Access-Control-Allow-Headers', ['Content-Type', ...HEADERS].join(', '))
    response.setHeader('Access-Control-Max-Age', '600')
    response.writeHead(204).end()
    return
  }
  try {
    if (request.method !== 'POST') throw new UploadError(405, 'Files must be sent by POST.')
    const uuid = findAsset(data, request)
    const bytes = await readFile(request)
    const type = pictureType(bytes)
    if (!type) throw new UploadError(415, 'The file must be a PNG, JPEG, GIF, HEIC or SVG picture.')
    keep(data, uuid, { type, bytes })
    response.writeHead(201).end()
  } catch (error) {
    if (!(error instanceof UploadError)) throw error
    response.writeHead(error.status, { 'Content-Type': 'text/plain' }).end(error.message)
  }
}

function keep(data: Data, uuid: string, picture: Picture) {
  try {
    data.transaction(() => void data.pictures.put(uuid, picture))
  } catch (error) {
    console.error('A picture could not be saved:', error)
    throw new UploadError(503, 'The server could not save this picture. Its disk may be full.')
  }
}

/** Returns the UUID of the asset that the headers name. Throws if it doesn't belong to the caller. */
function findAsset(data: Data, request: IncomingMessage) {
  const caller = {
    accountId: readId(request, 'MirAccountID'),
    deviceId: readId(request, 'MirDeviceID'),
    emailId: readId(request, 'MirEmailID'),
    token: String(request.headers.mirtoken ?? ''),
  }
  try {
    checkRequester(data, caller)
  } catch (error) {
    throw error instanceof Refusal ? new UploadError(401, 'Sign in first.') : error
  }
  const asset = data.assets.get(readId(request, 'MirAssetID'))
  if (!asset?.uuid) throw new UploadError(404, 'Asset not found.')
  if (!asset.creator?.IsOfKind('AccountId') || asset.creator.value.value !== caller.accountId)
    throw new UploadError(403, 'This asset belongs to another account.')
  return asset.uuid.value
}

function readId(request: IncomingMessage, name: (typeof HEADERS)[number]) {
  const text = String(request.headers[name.toLowerCase()])
  if (!/^\d{1,10}$/.test(text)) throw new UploadError(400, `The header ${name} must be a number.`)
  return Number(text)
}

/** Returns the content of the form's only field, `file`. */
function readFile(request: IncomingMessage) {
  return new Promise<Uint8Array>((resolve, reject) => {
    const broken = () => reject(new UploadError(400, 'The form could not be read.'))
    let form: busboy.Busboy
    try {
      form = busboy({ headers: request.headers, limits: { fileSize: MAX_BYTES, files: 1, fields: 0 } })
    } catch {
      return broken()
    }
    form.on('file', (name, file) => {
      file.on('error', broken)
      if (name !== 'file') return file.resume()
      const chunks: Uint8Array[] = []
      file.on('data', (chunk: Uint8Array) => chunks.push(chunk))
      file.on('limit', () => reject(new UploadError(413, 'The file is larger than 20 MB.')))
      file.on('end', () => resolve(Buffer.concat(chunks)))
    })
    form.on('error', broken)
    form.on('close', () => reject(new UploadError(400, 'The form has no field "file".')))
    request.on('close', () => request.complete || broken())
    request.pipe(form)
  })
}
