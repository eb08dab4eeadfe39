import { createHash } from 'node:crypto'
import { mkdir, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { extract } from 'tar'
import type { Release } from './release.ts'

export async function fetchFrom(address: URL) {
  const response = await fetch(address, { cache: 'no-store' }).catch(cause => {
    throw new Error(`The update feed could not be reached (${cause.cause?.message ?? cause.message}).`, { cause })
  })
  if (!response.ok || !response.body) throw new Error(`The update feed responded with status ${response.status}.`)
  return { text: () => response.text(), body: response.body }
}

/** Downloads an archive into a file. Throws if its size or hash differs from the release. */
async function fetchArchive(address: URL, release: Release, file: string) {
  const { body } = await fetchFrom(address)
  const digest = createHash('sha256')
  let size = 0
  async function* measured() {
    for await (const chunk of body) {
      size += chunk.length
      if (size > release.size) throw new Error('The update is larger than announced in the release.')
      digest.update(chunk)
      yield chunk
    }
  }
  await writeFile(file, measured()).catch(cause => {
    throw new Error(`The update could not be downloaded (${cause.message}).`, { cause })
  })
  if (size < release.size) throw new Error('The download of the update was interrupted.')
  if (digest.digest('hex') !== release.sha256) throw new Error('The update doesn’t match its signature.')
}

/** Unpacks an archive. Settles only when all writing has ended. */
async function unpack(file: string, folder: string) {
  const leftOut: string[] = []
  const onwarn = (_code: string, reason: string) => leftOut.push(reason)
  await extract({ file, cwd: folder, preserveOwner: false, onwarn }).catch(error => leftOut.push(error.message))
  // Reject the whole archive if an entry was left out, for example because its path leads outside the folder.
  if (leftOut.length) throw new Error(`The update can’t be unpacked (${leftOut[0]}).`)
}

/** Downloads a release into its own folder in `versions`, completely or not at all. */
export async function download(address: URL, release: Release, versions: string) {
  const unpacked = join(versions, 'download')
  const archive = join(versions, 'download.tar.gz')
  const clear = () => Promise.all([unpacked, archive].map(path => rm(path, { recursive: true, force: true })))
  await clear()
  await mkdir(unpacked, { recursive: true })
  try {
    await fetchArchive(address, release, archive)
    await unpack(archive, unpacked)
    await rename(unpacked, join(versions, release.version))
  } finally {
    await clear()
  }
}
