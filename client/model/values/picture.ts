import type * as P from '#protocol'
import { assetImageUrl, type ImageSize } from '../../images.ts'
import { readFileAsDataUrl } from '../../util/files.ts'

type Picture = string | P.Common.Uuid

/** A stored picture, and the preview that is shown instead while a new picture is being uploaded. */
export class PictureSource {
  picture: Picture | null
  pending: string | null = null
  constructor(picture?: Picture) {
    this.picture = picture ?? null
  }
  get isPending() {
    return this.pending !== null
  }
  clearPending() {
    this.pending = null
  }
  hasPicture() {
    return this.isPending || this.picture !== null
  }
  getId() {
    return this.picture
  }
  getSource(size?: ImageSize): string | null {
    return this.pending ?? (this.picture && assetImageUrl(this.picture, size))
  }
  async setPending(file: Blob) {
    this.pending = await readFileAsDataUrl(file)
  }
  update(picture: Picture) {
    this.picture = picture
  }
}

export class CoverPictureSource extends PictureSource {
  hasCover() {
    return this.hasPicture()
  }
}

export class ProfilePictureSource extends PictureSource {
  defaultSource: string
  constructor(picture: Picture | undefined, defaultSource: string) {
    super(picture)
    this.defaultSource = defaultSource
  }
  hasProfilePicture() {
    return this.hasPicture()
  }
  override getSource(size?: ImageSize): string {
    return super.getSource(size) ?? this.defaultSource
  }
}
