import { ImageType } from '../images.ts'

/**
 * Compresses photographs and returns all other files unchanged. A canvas can't write GIF, SVG or HEIC, and writes PNG
 * without loss, so there is nothing to gain, and an animation would be lost.
 */
export async function compressImage(file: File, quality: number) {
  if (file.type !== ImageType.JPG || !globalThis.OffscreenCanvas) return file
  const picture = await createImageBitmap(file)
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0)
  picture.close()
  const compressed = await canvas.convertToBlob({ type: file.type, quality })
  return compressed.size < file.size ? new File([compressed], file.name, { type: file.type }) : file
}
