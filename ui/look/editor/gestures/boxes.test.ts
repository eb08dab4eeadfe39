import { expect, it } from 'vitest'
import { SnappingGrid } from '../../values/snappingGrid.ts'
import { ResizeHandle } from '../../values/kinds.ts'
import { multiply, type Point, rotation, transform, translation } from '../../values/matrix.ts'
import type { SceneNode } from '../../scene/sceneNode.ts'
import { moveBox } from './moveBox.ts'
import { type Box, resizeBox, snapBox } from './resizeBox.ts'
import { placementAreaIn } from './placementArea.ts'

const parentOf = (fields: Partial<SceneNode> = {}) =>
  ({
    lastContentWidth: 400,
    lastContentHeight: 300,
    totalChildrenWidth: 0,
    totalChildrenHeight: 0,
    ...fields,
  }) as SceneNode
const gridOf = (usingGrid: boolean) => Object.assign(new SnappingGrid(), { usingGrid })
const free = placementAreaIn(parentOf(), { x: 0, y: 0 }, gridOf(false))
const snapping = placementAreaIn(parentOf(), { x: 15, y: 0 }, gridOf(true))
const box: Box = { x: 100, y: 50, width: 120, height: 80 }
const STRAIGHT = { rotationInDegrees: 0, scale: 1 }

it('moves a box within the scrollable area of its parent', () => {
  const scrolling = placementAreaIn(parentOf({ totalChildrenHeight: 500 }), { x: 0, y: 0 }, gridOf(false))
  const cases = [
    [box, { x: 30, y: -20 }, free, { x: 130, y: 30 }],
    [box, { x: -500, y: 500 }, free, { x: 0, y: 220 }],
    [{ ...box, width: 900 }, { x: 5, y: 0 }, free, { x: 0, y: 50 }],
    [{ ...box, x: 0 }, { x: 0, y: 0 }, snapping, { x: 5, y: 50 }],
    [{ ...box, y: 420 }, { x: 0, y: -10 }, scrolling, { x: 100, y: 410 }],
  ] as const
  for (const [start, delta, area, place] of cases) expect(moveBox(start, delta, area)).toEqual(place)
})

it('resizes with each handle, down to 10 pixels and up to the edges of the parent', () => {
  const { TopLeft, TopRight, BottomLeft, BottomRight, Top, Bottom, Left, Right } = ResizeHandle
  const delta = { x: 20, y: 10 }
  const cases: [ResizeHandle, Point, number[]][] = [
    [TopLeft, delta, [120, 60, 100, 70]],
    [TopRight, delta, [100, 60, 140, 70]],
    [BottomLeft, delta, [120, 50, 100, 90]],
    [BottomRight, delta, [100, 50, 140, 90]],
    [Top, delta, [100, 60, 120, 70]],
    [Bottom, delta, [100, 50, 120, 90]],
    [Left, delta, [120, 50, 100, 80]],
    [Right, delta, [100, 50, 140, 80]],
    [Right, { x: 500, y: 0 }, [100, 50, 300, 80]],
    [Left, { x: 500, y: 0 }, [210, 50, 10, 80]],
    [TopLeft, { x: -500, y: -500 }, [0, 0, 220, 130]],
    [BottomRight, { x: -500, y: 500 }, [100, 50, 10, 250]],
  ]
  for (const [handle, moved, [x, y, width, height]] of cases)
    expect(resizeBox(box, handle, moved, STRAIGHT, free)).toEqual({ x, y, width, height })
})

it('keeps resizing the height after the width has reached the edge, despite rounding errors', () => {
  const narrow = placementAreaIn(parentOf({ lastContentWidth: 277 }), { x: 0, y: 0 }, gridOf(false))
  const start = { x: 26, y: 49, width: 35, height: 17 }
  const { width, height } = resizeBox(start, ResizeHandle.BottomRight, { x: 343, y: 20 }, STRAIGHT, narrow)
  expect([Math.round(width), Math.round(height)]).toEqual([251, 37])
})

it('snaps edges to the grid of the root', () => {
  expect(snapBox({ x: 0, y: 4, width: 3, height: 33 }, snapping)).toEqual({ x: 5, y: 0, width: 10, height: 40 })
  const { x, width } = resizeBox({ ...box, x: 105 }, ResizeHandle.Left, { x: 7, y: 0 }, STRAIGHT, snapping)
  expect([x, width]).toEqual([115, 110])
})

it('keeps the opposite edge in place while resizing a rotated box', () => {
  const cornerOf = ({ x, y, width, height }: Box, degrees: number, scale: number, [right, bottom]: number[]) => {
    const corner = { x: scale * right! * width - width / 2, y: scale * bottom! * height - height / 2 }
    return transform(multiply(translation(x + width / 2, y + height / 2), rotation(degrees)), corner)
  }
  for (const [handle, opposite] of [
    [ResizeHandle.TopLeft, [1, 1]],
    [ResizeHandle.BottomRight, [0, 0]],
    [ResizeHandle.Right, [0, 1]],
    [ResizeHandle.Top, [0, 1]],
  ] as const)
    for (const rotationInDegrees of [0, 30, 90, 200])
      for (const scale of [1, 2])
        for (const delta of [
          { x: 12, y: 9 },
          { x: -40, y: 300 },
        ]) {
          const resized = resizeBox(box, handle, delta, { rotationInDegrees, scale }, free)
          const [before, after] = [box, resized].map(it => cornerOf(it, rotationInDegrees, scale, [...opposite]))
          expect(after!.x).toBeCloseTo(before!.x)
          expect(after!.y).toBeCloseTo(before!.y)
          expect(Math.min(resized.x, resized.y)).toBeGreaterThanOrEqual(0)
        }
})

it('resizes along the axes of a rotated box', () => {
  const { width, height } = resizeBox(
    box,
    ResizeHandle.Right,
    { x: 0, y: 20 },
    { rotationInDegrees: 90, scale: 1 },
    free,
  )
  expect([Math.round(width), Math.round(height)]).toEqual([140, 80])
})
