import type * as P from '#protocol'
import { useAppLayoutStore } from '../base/appLayout.ts'

/** Opens a picture in the light box, only once after a double click. */
export async function openLightBox(picture: string | P.Common.Uuid) {
  const { default: LightBox } = await import('./LightBox.vue')
  useAppLayoutStore().setOverlay(LightBox, { assets: [picture] }, picture)
}
