import type * as P from '#protocol'
import type { Asset } from '#client/model/creatables/asset.ts'

/** A stored picture or a local file. */
export type LightBoxAsset = P.Common.Uuid | string | Asset | File
