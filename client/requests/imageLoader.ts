/** How many loaded pictures are held; the browser's own cache has the earlier ones. */
const KEPT_IMAGES = 100
/** How long, in milliseconds, a page that opens has the line to itself before pictures load ahead again. */
const HEAD_START = 500

/** Loads pictures ahead, one in each idle moment. */
export class ImageLoader {
  loadedImages = new Map<string, HTMLImageElement>()
  queue: string[] = []
  /** Whatever came of it: none of them is loaded ahead again. */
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
  /** Never fails: a picture that can't be had is loaded when it is shown, or not at all. */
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
  /** Loads a picture now, past the queue. */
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
  /** Goes on a little later, so that a page that opens fetches what is in sight first. */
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
