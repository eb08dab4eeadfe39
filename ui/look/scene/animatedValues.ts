import type * as P from '#protocol'

export type Sides<Value> = Record<'bottom' | 'left' | 'right' | 'top', Value>
export type Corners<Value> = Record<'bottomLeft' | 'bottomRight' | 'topLeft' | 'topRight', Value>

/** Values that override those of a box during an animation. */
export interface AnimatedValues {
  backgroundColor?: string
  cornerCurvature?: Partial<Corners<P.Look.Unit>>
  height?: P.Look.Unit
  margin?: Partial<Sides<P.Look.Unit>>
  opacity?: number
  padding?: Partial<Sides<P.Look.Unit>>
  rotation?: number
  scale?: number
  width?: P.Look.Unit
}
