import { expect, it } from 'vitest'
import type { SceneNode } from '../scene/sceneNode.ts'
import { ResizeHandle } from '../values/kinds.ts'
import { type Matrix, multiply, rotation, scaling, transform, translation } from '../values/matrix.ts'
import { isOnHandle, resizeHandlesOf, rotationHandleOf } from './handles.ts'

const boxAt = (worldMatrix: Matrix, lastWidth = 60, lastHeight = 100) =>
  ({ worldMatrix, lastWidth, lastHeight }) as SceneNode
const ALL = { canResizeWidth: true, canResizeHeight: true }
const { Top, Bottom, Left, Right } = ResizeHandle

it('omits handles for sides that the parent controls, and for edges that are too short', () => {
  const cases = [
    [boxAt(scaling(1)), ALL, 1, 6],
    [boxAt(scaling(2)), ALL, 1, 8],
    // A higher pixel ratio doesn't make an edge longer.
    [boxAt(scaling(2)), ALL, 2, 6],
    [boxAt(scaling(2)), { ...ALL, canResizeHeight: false }, 1, [Left, Right]],
    [boxAt(scaling(2)), { ...ALL, canResizeWidth: false }, 1, [Bottom, Top]],
    [boxAt(scaling(2)), { canResizeWidth: false, canResizeHeight: false }, 1, 0],
  ] as const
  for (const [box, permission, pixelRatio, expected] of cases) {
    const found = [...resizeHandlesOf(box, permission, pixelRatio).keys()]
    expect(typeof expected === 'number' ? found.length : found).toEqual(expected)
  }
})

it('rotates the handles with the box', () => {
  const turned = multiply(translation(300, 300), rotation(30))
  const box = boxAt(turned, 200, 100)
  const onScreen = (x: number, y: number) => transform(turned, { x, y })
  const top = resizeHandlesOf(box, ALL, 1).get(Top)!
  // It is 30 long and 15 thick.
  expect(
    [onScreen(114, 0), onScreen(100, 7), onScreen(116, 0), onScreen(100, 8)].map(it => isOnHandle(top, it)),
  ).toEqual([true, true, false, false])
  expect(isOnHandle(top, onScreen(100, 14), 8)).toBe(true)
  const { x, y } = rotationHandleOf(box, 1).circle.from
  expect([x, y].map(Math.round)).toEqual([onScreen(100, -23.5).x, onScreen(100, -23.5).y].map(Math.round))
})
