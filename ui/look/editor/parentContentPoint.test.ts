import { expect, it } from 'vitest'
import type { SceneNode } from '../scene/sceneNode.ts'
import { CoordinateSpace } from '../values/coordinates.ts'
import { IDENTITY, multiply, rotation, translation } from '../values/matrix.ts'
import { Camera } from './camera.ts'
import { toParentContentPoint } from './parentContentPoint.ts'

it('converts a point to the content of a padded, scrolled and rotated box', () => {
  const parent = {
    worldMatrix: multiply(translation(100, 0), rotation(90)),
    lastContentOffsetX: 10,
    lastContentOffsetY: 20,
    scrollX: 0,
    scrollY: 50,
  } as SceneNode
  const context = { camera: new Camera(null, () => {}), containerMatrix: IDENTITY }
  const { x, y } = toParentContentPoint(context, parent, { coordinateSpace: CoordinateSpace.Viewport, x: 60, y: 30 })
  expect([Math.round(x), Math.round(y)]).toEqual([20, 70])
})
