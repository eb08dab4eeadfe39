import { unbuilt } from '../unbuilt.ts'

/** Loads pictures ahead, one in each idle moment. */
export class ImageLoader {
  loadedImages = new Map<string, HTMLImageElement>()
  queue: string[] = []
  tried = new Set<string>()
  loading = false
  loadingLock = false
  get loadingIsSuspended() {
    return this.loadingLock
  }
  get numberOfImagesQueued() {
    return this.queue.length
  }
  loadImage: (urls: string | string[]) => void = unbuilt
  queueImage: (url: string) => void = unbuilt
  processQueue: () => void = unbuilt
  preloadImage: (url: string) => void = unbuilt
  requestImage(url: string) {
    return this.loadedImages.get(url) ?? null
  }
  requestPrioritizedLoad: (url: string) => Promise<HTMLImageElement> = unbuilt
  suspendLoading: (suspended: boolean) => void = unbuilt
}

export const imageLoader = new ImageLoader()
