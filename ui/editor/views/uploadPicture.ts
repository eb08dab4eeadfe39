import { ImageType, UPLOAD_SIZE } from '#client/images.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAssetStore } from '#client/stores/asset.ts'
import { describeError } from '#client/util/describeError.ts'
import { logError, UserFacingError } from '#client/util/errors.ts'

/** A picture that is moved, copied or brought back gets a new view; its file still goes up only once. */
const uploads = new WeakMap<File, Promise<string>>()

/** Gives the id of the stored picture. Of a failure the user is told here, once, whether its text is still open or not. */
export function uploadPicture(file: File) {
  const known = uploads.get(file)
  if (known) return known
  const upload = send(file)
  uploads.set(file, upload)
  upload.catch(error => {
    uploads.delete(file)
    logError(error)
    useAlertStore().addErrorAlert('Upload Error', describeError(error))
  })
  return upload
}

const PICTURES = new Set<string>(Object.values(ImageType))

async function send(file: File) {
  if (!PICTURES.has(file.type)) throw new UserFacingError('This file is of an unsupported file type')
  const { uuid } = await useAssetStore().uploadAsset(file, { sizes: [UPLOAD_SIZE] })
  return uuid.value
}
