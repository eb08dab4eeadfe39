import { computed, type Ref } from 'vue'

export const LIGHT_BOX_MAX_RATIO = 5
export const LIGHT_BOX_WHEEL_STEP = 0.05
/** In pixels. */
export const LIGHT_BOX_SWIPE_CLOSE_DISTANCE = 100

/** Returns the zoom level as text, such as `150%`. */
export const useZoomLevelText = (zoom: Readonly<Ref<number>>) => computed(() => `${Math.round(zoom.value * 100)}%`)
