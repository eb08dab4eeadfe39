import { ImageType } from '#client/images.ts'
import { useAlertStore } from '#client/stores/alert.ts'

/** What can be dropped on covers, and dropped on or pasted into the editor. */
export const SUPPORTED_IMAGE_TYPES: string[] = [ImageType.JPG, ImageType.GIF, ImageType.PNG]

/** Holds for files from other windows as well. */
export const isFile = (value: unknown): value is File =>
  value instanceof File || (value as object | null | undefined)?.constructor?.name === 'File'

/** The pictures among files that were pasted or dropped. The user hears of the others. */
export function takePictures(files: File[]) {
  const pictures = files.filter(({ type }) => SUPPORTED_IMAGE_TYPES.includes(type))
  if (pictures.length < files.length)
    useAlertStore().addErrorAlert('Upload Error', 'Some files are of an unsupported file type')
  return pictures
}

/** Tells the user that files can't be taken here. */
export function refuseFiles(files: File[]) {
  if (takePictures(files).length === files.length)
    useAlertStore().addErrorAlert('Upload Error', 'Nothing here takes pictures')
}

/** A picture that is dragged from a page comes as a file, too, and is none. */
export const droppedFiles = ({ dataTransfer }: DragEvent) =>
  dataTransfer && !dataTransfer.types.includes('text/html') ? [...dataTransfer.files] : []
