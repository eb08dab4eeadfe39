import type { Matrix } from '../values/matrix.ts'

/** Camera, and size of the canvas in CSS pixels. The canvas is the parent of the root box. */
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
