import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ImageLoader } from './imageLoader.ts'

/** An image whose loading the tests control. */
class TestImage {
  static made: TestImage[] = []
  onload!: () => void
  onerror!: () => void
  src = ''
  constructor() {
    TestImage.made.push(this)
  }
}
const sources = () => TestImage.made.map(({ src }) => src)

let loader: ImageLoader
beforeEach(() => {
  TestImage.made = []
  vi.stubGlobal('Image', TestImage)
  loader = new ImageLoader()
})
afterEach(() => vi.unstubAllGlobals())

it('loads images one after the other and only once, even if one fails', async () => {
  loader.loadImage(['a', 'b', 'c'])
  await vi.waitFor(() => expect(sources()).toEqual(['a']))
  TestImage.made[0]!.onerror()
  await vi.waitFor(() => expect(sources()).toEqual(['a', 'b']))
  TestImage.made[1]!.onload()
  await vi.waitFor(() => expect(sources()).toEqual(['a', 'b', 'c']))
  loader.loadImage(['a', 'b'])
  expect(loader.numberOfImagesQueued).toBe(0)
  expect([loader.requestImage('a'), loader.requestImage('b')]).toEqual([null, TestImage.made[1]])
})

it('pauses the queue while loading is suspended, but not prioritized images', async () => {
  loader.suspendLoading(true)
  loader.loadImage('later')
  const now = loader.requestPrioritizedLoad('now')
  await Promise.resolve()
  expect(sources()).toEqual(['now'])
  TestImage.made[0]!.onerror()
  await expect(now).rejects.toThrow('Image failed to load.')
  loader.suspendLoading(false)
  await vi.waitFor(() => expect(sources()).toEqual(['now', 'later']))
})

it('keeps the latest hundred images', async () => {
  const urls = Array.from({ length: 101 }, (_, at) => `${at}`)
  const loads = urls.map(url => loader.requestPrioritizedLoad(url))
  for (const image of TestImage.made) image.onload()
  await Promise.all(loads)
  expect([...loader.loadedImages.keys()]).toEqual(urls.slice(1))
})
