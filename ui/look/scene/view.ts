import type { Matrix } from '../values/matrix.ts'

/** How a look is seen: the camera, and the size of the canvas in CSS pixels, which is the root's parent. */
export interface View {
  pixelRatio: number
  camera: Matrix
  width: number
  height: number
}
export interface Theming {
  accentColor: string
  darkMode: boolean
}
export interface Size {
  width: number
  height: number
}
