import type * as P from '#protocol'
import type { Asset } from '#client/model/creatables/asset.ts'

/** A stored picture, or a file of the user's. */
export type LightBoxAsset = P.Common.Uuid | string | Asset | File
