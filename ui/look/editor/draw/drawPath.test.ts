import { expect, it, vi } from 'vitest'
import { convertPointsToSVGPath, useDrawPath } from './drawPath.ts'

it('writes lines, and curves where a point has control points', () => {
  expect(convertPointsToSVGPath([])).toBe('')
  const entries = [
    { point: { x: 0, y: 0 } },
    { point: { x: 10, y: 0 } },
    { point: { x: 10, y: 10.5 }, inPoint: { x: 20, y: 5 }, outPoint: { x: 0, y: 15 } },
    { point: { x: 0, y: 10 } },
  ]
  expect(convertPointsToSVGPath(entries)).toBe('M 0 0 L 10 0 C 10 0, 20 5, 10 10.5 C 0 15, 0 10, 0 10')
})

it('closes a shape with at least two points, and converts its points', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const path = useDrawPath()
  path.addPoint({ x: 0, y: 0 })
  path.addPoint({ x: 0, y: 0 })
  expect(path.terminalPoint).toBeNull()
  path.addPoint({ x: 50, y: 0 })
  path.updatePoint(-1, { inPoint: { x: 20, y: 10 } })
  path.updatePoint(2, { inPoint: { x: 20, y: 10 } })
  expect(warn.mock.calls).toEqual([['Duplicate point detected.'], ['Drawing point at index 2 not found.']])
  expect(path.terminalPoint).toEqual({ x: 0, y: 0 })
  expect(path.finishPath(({ x, y }) => ({ x: x - 5, y }))).toBe('M -5 0 C -5 0, 15 10, 45 0 Z')
  expect(path.pointEntries).toEqual([])
  warn.mockRestore()
})
