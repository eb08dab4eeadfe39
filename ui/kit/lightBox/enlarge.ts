import type * as P from '#protocol'
import { useAppLayoutStore } from '../base/appLayout.ts'

/** Shows a picture in full size, once also after a double click. */
export async function enlarge(picture: string | P.Common.Uuid) {
  const { default: LightBox } = await import('./LightBox.vue')
  useAppLayoutStore().setOverlay(LightBox, { assets: [picture] }, picture)
}
