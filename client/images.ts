import type * as P from '#protocol'
import { encodePathSegment, settings, urlOnHost } from './settings.ts'

/** Width and height in pixels. */
export type ImageSize = readonly [width: number, height: number]

export const COVER_SIZE_SMALL: ImageSize = [600, 400]
export const COVER_SIZE_LARGE: ImageSize = [1200, 600]
export const COVER_SIZES = [COVER_SIZE_SMALL, COVER_SIZE_LARGE]
export const PROFILE_PICTURE_SIZE: ImageSize = [96, 96]
export const PROFILE_PICTURE_SIZE_LARGE: ImageSize = [200, 200]
export const PROFILE_PICTURE_SIZES = [PROFILE_PICTURE_SIZE, PROFILE_PICTURE_SIZE_LARGE]
/** Size in which every uploaded picture is stored. */
export const UPLOAD_SIZE: ImageSize = [400, 400]
/** Sizes in which every picture is stored in addition to the requested sizes. */
export const STANDARD_SIZES: ImageSize[] = [[150, 150]]

export enum ImageType {
  GIF = 'image/gif',
  HEIC = 'image/heic',
  HEIF = 'image/heif',
  JPG = 'image/jpeg',
  PNG = 'image/png',
  SVG = 'image/svg+xml',
}
/** Image types that file pickers accept. */
export const ACCEPTED_IMAGE_TYPES = [ImageType.GIF, ImageType.JPG, ImageType.PNG, ImageType.SVG]

export function getImageType(mimeType: string): ImageType {
  const known = Object.values(ImageType).find(type => type === mimeType)
  if (!known) throw new Error(`Unsupported mimeType: [${mimeType}] is not handled by getImageType`)
  return known
}

/** Returns the URL of a stored picture, either in full or in one of its stored sizes. */
export function assetImageUrl(uuid: string | P.Common.Uuid, size?: ImageSize) {
  const name = typeof uuid === 'string' ? uuid : uuid.value
  return urlOnHost(
    settings.assetHost,
    `/assets/staging/${encodePathSegment(name)}${size ? `_${size[1]}_${size[0]}` : ''}`,
  )
}

/** URLs of the default pictures, for entities without a picture. */
export const defaultPictures = {
  profile: () => urlOnHost(settings.assetHost, '/web/anon.png'),
  experience: () => urlOnHost(settings.assetHost, '/web/CreationAnon.png'),
  group: () => urlOnHost(settings.assetHost, '/web/HubAnon3.png'),
}
