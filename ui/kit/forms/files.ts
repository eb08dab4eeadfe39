import { ImageType } from '#client/images.ts'

/** What can be dropped on covers, and dropped on or pasted into the editor. */
export const SUPPORTED_IMAGE_TYPES: string[] = [ImageType.JPG, ImageType.GIF, ImageType.PNG]

/** Holds for files from other windows as well. */
export const isFile = (value: unknown): value is File =>
  value instanceof File || (value as object | null | undefined)?.constructor?.name === 'File'
