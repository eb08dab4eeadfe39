import { unbuilt } from '../../unbuilt.ts'

/** The number before "px", else 0. */
export const parsePixels = (text: string) => Number.parseFloat(text) || 0

/** What the device keeps free at the edges of the screen, in pixels; read once. */
export const useSafeArea: () => { top: number; right: number; bottom: number; left: number } = unbuilt
