import { createHash, type KeyObject } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { create } from 'tar'
import { MACHINE, releaseFile, writeRelease, type Release } from './release.ts'

/**
 * Packs the program in `home` and publishes it in the folder of a feed, as a signed release that replaces the last one.
 */
export async function publish(home: string, files: string[], feed: string, privateKey: KeyObject) {
  const { version } = JSON.parse(await readFile(join(home, 'package.json'), 'utf8'))
  const archive = `mirevo-${version}-${MACHINE}.tar.gz`
  const wanted = (file: string) => !/\.test\.ts$|\/\.bin$/.test(file)
  await mkdir(feed, { recursive: true })
  await create(
    { file: join(feed, archive), cwd: home, gzip: true, portable: true, strict: true, filter: wanted },
    files,
  )
  return announce(feed, archive, version, privateKey)
}

export async function announce(feed: string, archive: string, version: string, privateKey: KeyObject) {
  const digest = createHash('sha256')
  await pipeline(createReadStream(join(feed, archive)), digest)
  const { size } = await stat(join(feed, archive))
  const release: Release = { version, machine: MACHINE, archive, size, sha256: digest.digest('hex') }
  // Write to another file and rename it, so that readers of the feed never get an incomplete release.
  await writeFile(join(feed, 'next'), writeRelease(release, privateKey))
  await rename(join(feed, 'next'), join(feed, releaseFile()))
  return release
}
