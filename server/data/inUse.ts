import { statSync } from 'node:fs'
import type { Data } from './data.ts'

/** Where the server that has a folder answers. A program killed leaves this behind. */
export interface Use {
  address: string
  processId: number
}

/** One server alone has a folder: whoever is at a second one would hear nothing of what happens at the first. */
export class FolderInUse extends Error {
  constructor(readonly address: string) {
    super(`A server runs with this folder already, at ${address}.`)
  }
}

/** A server that is busy answers late. */
const PATIENCE = 10_000

/** Tells a folder from its copies, and stays when it is moved. */
export function folderId(path: string) {
  const { dev, ino } = statSync(path, { bigint: true })
  return `${dev}-${ino}`
}

async function hasFolder(address: string, id: string) {
  try {
    const reply = await fetch(`${address}/folder.txt`, { signal: AbortSignal.timeout(PATIENCE) })
    return (await reply.text()) === id
  } catch (error) {
    return (error as Error).name === 'TimeoutError'
  }
}

/** Throws `FolderInUse`, or gives what takes the folder once the new server has an address. */
export async function seeWhetherFree(data: Data) {
  const last = data.use.get('server')
  if (last && (await hasFolder(last.address, data.folderId))) throw new FolderInUse(last.address)
  return (address: string) =>
    data.change(() => {
      const use = data.use.get('server')
      // Another server has been started at the same time.
      if (use && use.processId !== last?.processId) throw new FolderInUse(use.address)
      data.use.put('server', { address, processId: process.pid })
    })
}
