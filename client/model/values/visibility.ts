import * as P from '#protocol'

export class EntityVisibility {
  visibility: P.Common.Visibility | null
  defaultToPrivate: boolean
  constructor(visibility?: P.Common.Visibility, defaultToPrivate = true) {
    this.visibility = visibility ?? null
    this.defaultToPrivate = defaultToPrivate
  }
  get torvelVisibility() {
    return this.visibility ?? (this.defaultToPrivate ? P.Common.Visibility.Private() : P.Common.Visibility.Public())
  }
  get isPrivate() {
    return this.torvelVisibility.is === 'Private'
  }
  get isPublic() {
    return !this.isPrivate
  }
  toString() {
    return this.torvelVisibility.is
  }
  update(visibility: P.Common.Visibility) {
    this.visibility = visibility
  }
}

/** Both functions return true for a missing visibility, so that forms highlight both options. */
export const isPublicVisibility = (visibility?: P.Common.Visibility | null) => visibility?.is !== 'Private'
export const isPrivateVisibility = (visibility?: P.Common.Visibility | null) => visibility?.is !== 'Public'
