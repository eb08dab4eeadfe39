/**
 * Format of a feed's newest release: a line of JSON, followed by a line with its signature.
 * The feed has one such file for each platform, next to the archives.
 */
import { createPublicKey, sign, verify, type KeyObject } from 'node:crypto'
import { isVersion } from './versions.ts'

export interface Release {
  version: string
  /** Platform and architecture of the release, since some of its packages are compiled. */
  machine: string
  archive: string
  size: number
  sha256: string
}

export const MACHINE = `${process.platform}-${process.arch}`

export const releaseFile = (machine = MACHINE) => `${machine}.release`

export function writeRelease(release: Release, privateKey: KeyObject) {
  const line = JSON.stringify(release)
  return `${line}\n${sign(null, Buffer.from(line), privateKey).toString('base64')}\n`
}

/** Returns the public key as one line, as the setting `updateKey` expects it. */
export const publicKeyOf = (key: KeyObject) =>
  createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64')

function readPublicKey(text: string) {
  try {
    return createPublicKey({ key: Buffer.from(text, 'base64'), format: 'der', type: 'spki' })
  } catch (cause) {
    throw new Error('The public key for updates is missing or can’t be read.', { cause })
  }
}

export function readRelease(text: string, publicKey: string): Release {
  const [line = '', signature = ''] = text.split('\n')
  if (!verify(null, Buffer.from(line), readPublicKey(publicKey), Buffer.from(signature, 'base64'))) {
    throw new Error('The release in the update feed has an invalid signature.')
  }
  const release: Release = JSON.parse(line)
  if (release.machine !== MACHINE || !isVersion(release.version)) {
    throw new Error('The release in the update feed isn’t made for this operating system and processor.')
  }
  return release
}
