import type * as P from '#protocol'
import { assetImageUrl, COVER_SIZES, type ImageSize, PROFILE_PICTURE_SIZES } from '../images.ts'
import type { CoverPictureSource, ProfilePictureSource } from '../model/values/picture.ts'
import { imageLoader } from '../requests/imageLoader.ts'
import { describeError } from '../util/describeError.ts'
import { logError, UserFacingError } from '../util/errors.ts'
import type { AnyId } from '../util/ids.ts'
import { useAlertStore } from './alert.ts'
import { useAssetStore } from './asset.ts'

/** Time for which the preview stays after the upload, in milliseconds, so that the new picture can load behind it. */
const PREVIEW_MS = 1000
/** The latest file chosen for each picture. An earlier upload may take longer, and must not replace it. */
const chosen = new WeakMap<object, File>()

interface Pictured {
  cover: CoverPictureSource
  profilePicture: ProfilePictureSource
}
type OnUpload = (uuid: P.Common.Uuid, entityId: AnyId) => Promise<unknown>

/** Uploads for an entity. They never reject: failures are logged and shown as alerts. */
interface PictureUploads {
  updateCover(entityId: AnyId, file: File): Promise<void>
  updateProfilePicture(entityId: AnyId, file: File): Promise<void>
}

/**
 * Creates the functions that upload new pictures for a store's entities. The entities show a preview during the upload.
 */
export function pendingPictureUploads(
  getEntity: (id: AnyId) => Pictured | null,
  { onCoverUpload, onProfilePictureUpload }: { onCoverUpload: OnUpload; onProfilePictureUpload: OnUpload },
): PictureUploads {
  const updating =
    (operation: keyof PictureUploads, field: keyof Pictured, sizes: ImageSize[], onUpload: OnUpload) =>
    async (entityId: AnyId, file: File) => {
      const picture = getEntity(entityId)?.[field]
      const isReplaced = () => picture !== undefined && chosen.get(picture) !== file
      try {
        if (!picture)
          throw UserFacingError.fromLocation(
            `pendingAsset/${operation}`,
            'An internal error cause image uploading to fail.  Please try again later.',
            'Entity not found.',
          )
        chosen.set(picture, file)
        await picture.setPending(file)
        const { uuid } = await useAssetStore().uploadAsset(file, { sizes })
        imageLoader.loadImage(sizes.map(size => assetImageUrl(uuid, size)))
        if (!isReplaced()) await onUpload(uuid, entityId)
      } catch (error) {
        logError(error)
        if (isReplaced()) return
        getEntity(entityId)?.[field].clearPending()
        useAlertStore().addErrorAlert('Your picture was not saved', describeError(error))
      } finally {
        setTimeout(() => isReplaced() || picture?.clearPending(), PREVIEW_MS)
      }
    }
  return {
    updateCover: updating('updateCover', 'cover', COVER_SIZES, onCoverUpload),
    updateProfilePicture: updating(
      'updateProfilePicture',
      'profilePicture',
      PROFILE_PICTURE_SIZES,
      onProfilePictureUpload,
    ),
  }
}
