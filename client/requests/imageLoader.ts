/** Maximum number of loaded images in memory. The browser's own cache has the earlier ones. */
const KEPT_IMAGES = 100
/** Delay before preloading continues, in milliseconds, so that a new page can load its own content first. */
const HEAD_START = 500

/** Preloads images, one at a time, while the browser is idle. */
export class ImageLoader {
  loadedImages = new Map<string, HTMLImageElement>()
  queue: string[] = []
  /** URLs that were preloaded or failed; they aren't preloaded again. */
  tried = new Set<string>()
  loading = false
  loadingLock = false
  resuming: ReturnType<typeof setTimeout> | undefined
  get loadingIsSuspended() {
    return this.loadingLock
  }
  get numberOfImagesQueued() {
    return this.queue.length
  }

  loadImage(urls: string | string[]) {
    for (const url of [urls].flat()) this.queueImage(url)
  }
  queueImage(url: string) {
    if (this.tried.has(url)) return
    this.queue.push(url)
    if (!this.loading) this.processQueue()
  }
  processQueue() {
    whenIdle(() => {
      if (this.loading || this.loadingLock) return
      const url = this.queue.shift()
      if (url === undefined) return
      this.loading = true
      void this.preloadImage(url)
    })
  }
  /** Preloads an image. Ignores failures, since the page loads the image again when it shows it. */
  async preloadImage(url: string) {
    try {
      if (!this.loadedImages.has(url)) this.keep(url, await load(url))
    } catch {
    } finally {
      this.tried.add(url)
      this.loading = false
      this.processQueue()
    }
  }

  requestImage(url: string) {
    return this.loadedImages.get(url) ?? null
  }
  /** Loads an image immediately, bypassing the queue. */
  async requestPrioritizedLoad(url: string) {
    const image = this.requestImage(url) ?? (await load(url))
    this.keep(url, image)
    return image
  }
  private keep(url: string, image: HTMLImageElement) {
    this.loadedImages.set(url, image)
    const [earliest] = this.loadedImages.keys()
    if (this.loadedImages.size > KEPT_IMAGES) this.loadedImages.delete(earliest!)
  }
  /** Pauses or resumes preloading. Resumes after a delay, so that a new page loads its visible content first. */
  suspendLoading(suspended: boolean) {
    clearTimeout(this.resuming)
    if (suspended) this.loadingLock = true
    else
      this.resuming = setTimeout(() => {
        this.loadingLock = false
        this.processQueue()
      }, HEAD_START)
  }
}

export const imageLoader = new ImageLoader()

function whenIdle(work: () => void) {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(work)
  else queueMicrotask(work)
}

function load(url: string) {
  return new Promise<HTMLImageElement>((fulfil, fail) => {
    const image = new Image(0, 0)
    image.onload = () => fulfil(image)
    image.onerror = () => fail(new Error('Image failed to load.'))
    image.onabort = () => fail(new Error('Image loading aborted.'))
    image.src = url
  })
}
