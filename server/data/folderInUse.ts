import { statSync } from 'node:fs'
import type { Data } from './data.ts'

/** Address and process of the server that uses a folder. A killed server leaves this record behind. */
export interface Use {
  address: string
  processId: number
}

/**
 * Thrown if another server uses the folder. Clients of two servers with the same data wouldn't get each other's events.
 */
export class FolderInUse extends Error {
  constructor(readonly address: string) {
    super(`A server is already using this folder, at ${address}.`)
  }
}

/** Timeout for the other server's response, in milliseconds. A busy server responds late. */
const RESPONSE_TIMEOUT = 10_000

/** Returns an ID of a folder. It stays the same when the folder is moved, and copies get another one. */
export function folderId(path: string) {
  const { dev, ino } = statSync(path, { bigint: true })
  return `${dev}-${ino}`
}

async function hasFolder(address: string, id: string) {
  try {
    const response = await fetch(`${address}/folder.txt`, { signal: AbortSignal.timeout(RESPONSE_TIMEOUT) })
    return (await response.text()) === id
  } catch (error) {
    return (error as Error).name === 'TimeoutError'
  }
}

/**
 * Throws `FolderInUse` if a running server uses the folder. Otherwise returns a function that claims the folder once
 * the new server has an address.
 */
export async function checkFolderIsFree(data: Data) {
  const last = data.use.get('server')
  if (last && (await hasFolder(last.address, data.folderId))) throw new FolderInUse(last.address)
  return (address: string) =>
    data.transaction(() => {
      const use = data.use.get('server')
      // Another server was started at the same time.
      if (use && use.processId !== last?.processId) throw new FolderInUse(use.address)
      data.use.put('server', { address, processId: process.pid })
    })
}
