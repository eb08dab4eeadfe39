import { createHash, type KeyObject } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { create } from 'tar'
import { MACHINE, releaseFile, writeRelease, type Release } from './release.ts'

/** Puts a signed release of the program in a folder into the folder of a feed, in place of the one before it. */
export async function publish(home: string, files: string[], feed: string, privateKey: KeyObject): Promise<Release> {
  const { version } = JSON.parse(await readFile(join(home, 'package.json'), 'utf8'))
  const archive = `mirevo-${version}-${MACHINE}.tar.gz`
  const path = join(feed, archive)
  await mkdir(feed, { recursive: true })
  const wanted = (file: string) => !/\.test\.ts$|\/\.bin$/.test(file)
  await create({ file: path, cwd: home, gzip: true, portable: true, strict: true, filter: wanted }, files)

  const digest = createHash('sha256')
  await pipeline(createReadStream(path), digest)
  const { size } = await stat(path)
  const release = { version, machine: MACHINE, archive, size, sha256: digest.digest('hex') }
  // Renamed last, so that whoever reads the feed finds a whole release at any moment.
  await writeFile(join(feed, 'next'), writeRelease(release, privateKey))
  await rename(join(feed, 'next'), join(feed, releaseFile()))
  return release
}
