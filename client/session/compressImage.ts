import { unbuilt } from '../unbuilt.ts'

/** Gives kinds that it can't make smaller back as they are. */
export const compressImage: (file: File, quality: number) => Promise<File> = unbuilt
