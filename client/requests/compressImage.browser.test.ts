import { expect, it } from 'vitest'
import { ImageType } from '../images.ts'
import { compressImage } from './compressImage.ts'

/** Draws a picture with enough detail to be worth compressing. */
async function draw(type: ImageType) {
  const canvas = new OffscreenCanvas(300, 200)
  const context = canvas.getContext('2d')!
  for (let x = 0; x < 300; x += 3) {
    context.fillStyle = `hsl(${x * 7} 80% 50%)`
    context.fillRect(x, 0, 3, x)
  }
  return new File([await canvas.convertToBlob({ type, quality: 1 })], 'picture', { type })
}

it('reduces the file size of a photograph, but keeps its name, type and dimensions', async () => {
  const photograph = await draw(ImageType.JPG)
  const compressed = await compressImage(photograph, 0.6)
  expect(compressed.size).toBeLessThan(photograph.size / 2)
  expect(compressed).toMatchObject({ name: 'picture', type: ImageType.JPG })
  expect(await createImageBitmap(compressed)).toMatchObject({ width: 300, height: 200 })
  expect(await compressImage(compressed, 1)).toBe(compressed)
  await expect(compressImage(new File(['?'], '', { type: ImageType.JPG }), 0.6)).rejects.toThrow()
})

it('returns other file types unchanged', async () => {
  for (const file of [await draw(ImageType.PNG), new File(['GIF89a'], '', { type: ImageType.GIF })])
    expect(await compressImage(file, 0.6)).toBe(file)
})
