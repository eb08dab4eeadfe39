import { ImageType, UPLOAD_SIZE } from '#client/images.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAssetStore } from '#client/stores/asset.ts'
import { describeError } from '#client/util/describeError.ts'
import { logError, UserFacingError } from '#client/util/errors.ts'
import { isFile } from '#ui/kit/forms/files.ts'
import type { LocalPicture } from '../model/jsonContentBuilder.ts'

/**
 * Uploads, keyed by picture. Moving, copying or restoring a picture creates a new view, which must not upload it again.
 */
const uploads = new WeakMap<LocalPicture, Promise<string>>()

/** Uploads a picture and returns its ID. Reports an error to the user once, even if the text has been closed. */
export function uploadPicture(picture: LocalPicture) {
  const known = uploads.get(picture)
  if (known) return known
  const upload = send(picture)
  uploads.set(picture, upload)
  upload.catch(error => {
    uploads.delete(picture)
    logError(error)
    useAlertStore().addErrorAlert('Upload Error', describeError(error))
  })
  return upload
}

const PICTURES = new Set<string>(Object.values(ImageType))

async function fetchFile(address: string) {
  const picture = await (await fetch(address)).blob()
  return new File([picture], 'picture', { type: picture.type })
}

async function send(picture: LocalPicture) {
  const file = isFile(picture) ? picture : await fetchFile(picture.address)
  if (!PICTURES.has(file.type)) throw new UserFacingError('This file type is not supported')
  const { uuid } = await useAssetStore().uploadAsset(file, { sizes: [UPLOAD_SIZE] })
  return uuid.value
}
