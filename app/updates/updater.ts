import { EventEmitter } from 'node:events'
import { download, fetchFrom } from './download.ts'
import { readRelease, releaseFile } from './release.ts'
import { isDownloadedOrFailed, isNewer, removeAllBut } from './versions.ts'

interface UpdateSource {
  /** The address of the feed's folder: https, or http on this machine. */
  feed: string
  publicKey: string
  /** The version that is running. */
  version: string
  /** The folder in which releases are unpacked. */
  versions: string
}

export interface UpdaterEvents {
  checking: []
  available: [version: string]
  notAvailable: []
  downloaded: [version: string]
  error: [error: unknown]
}

const LOOPBACK = ['localhost', '127.0.0.1', '[::1]']

function readFeed(address: string) {
  const folder = address.endsWith('/') ? address : `${address}/`
  const feed = URL.canParse(folder) ? new URL(folder) : undefined
  const safe = feed?.protocol === 'https:' || (feed?.protocol === 'http:' && LOOPBACK.includes(feed.hostname))
  if (!feed || !safe) throw new Error(`The update feed must be an https address, not ${address}`)
  return feed
}

/** Checks for a newer release, downloads it and unpacks it. Never throws, but emits an `error` event. */
export class Updater extends EventEmitter<UpdaterEvents> {
  constructor(private source: UpdateSource) {
    super()
  }

  async check() {
    const { publicKey, version, versions } = this.source
    this.emit('checking')
    try {
      const feed = readFeed(this.source.feed)
      const response = await fetchFrom(new URL(releaseFile(), feed))
      const release = readRelease(await response.text(), publicKey)
      if (!isNewer(release.version, version) || isDownloadedOrFailed(versions, release.version)) {
        this.emit('notAvailable')
        return
      }
      this.emit('available', release.version)
      await download(new URL(release.archive, feed), release, versions)
      await removeAllBut(versions, [version, release.version])
      this.emit('downloaded', release.version)
    } catch (error) {
      this.emit('error', error)
    }
  }
}
