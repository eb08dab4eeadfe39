import type * as P from '#protocol'

export class LibraryLicense {
  license: P.Commerce.License
  constructor(license: P.Commerce.License) {
    this.license = license
  }
}
