import type * as P from '#protocol'
import type { CoverPictureSource, ProfilePictureSource } from '../model/values/picture.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

interface Pictured {
  cover: CoverPictureSource
  profilePicture: ProfilePictureSource
}
type OnUpload = (uuid: P.Common.Uuid, entityId: AnyId) => void | Promise<void>

/** They never fail: a failure is logged and shown as an alert. */
export interface PictureUploads {
  updateCover(entityId: AnyId, file: File): Promise<void>
  updateProfilePicture(entityId: AnyId, file: File): Promise<void>
}

/** New pictures for the entities of a store, which show them while they are on their way. */
export const pendingPictureUploads: (
  getEntity: (id: AnyId) => Pictured | null,
  callbacks: { onCoverUpload: OnUpload; onProfilePictureUpload: OnUpload },
) => PictureUploads = unbuilt
