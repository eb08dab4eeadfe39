import { ImageType } from '#client/images.ts'
import { useAlertStore } from '#client/stores/alert.ts'

/** MIME types of pictures that can be dropped on covers, and dropped on or pasted into the editor. */
export const SUPPORTED_IMAGE_TYPES: string[] = [ImageType.JPG, ImageType.GIF, ImageType.PNG]

/** Also recognizes files from other windows, which have their own `File` class. */
export const isFile = (value: unknown): value is File =>
  value instanceof File || (value as object | null | undefined)?.constructor?.name === 'File'

/** Returns the supported pictures among pasted or dropped files, and shows an error if there are other files. */
export function filterPictures(files: File[]) {
  const pictures = files.filter(({ type }) => SUPPORTED_IMAGE_TYPES.includes(type))
  if (pictures.length < files.length)
    useAlertStore().addErrorAlert('Upload Error', 'Some files are of an unsupported file type')
  return pictures
}

/** Shows an error for files that were pasted or dropped where none are accepted. */
export function refuseFiles(files: File[]) {
  if (filterPictures(files).length === files.length)
    useAlertStore().addErrorAlert('Upload Error', "Pictures can't be added here")
}

/** Returns the dropped files. Ignores pictures dragged from a web page, which the browser also provides as files. */
export const droppedFiles = ({ dataTransfer }: DragEvent) =>
  dataTransfer && !dataTransfer.types.includes('text/html') ? [...dataTransfer.files] : []
