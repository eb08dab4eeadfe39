import { expect, test } from 'vitest'
import * as P from '#protocol'
import { pixels } from '../values/units.ts'
import { getLayout } from './childLayout.ts'
import { expandAutoTracks, getGridResizePermission, resolveTrackSizes, trackOffsets } from './grid.ts'
import { box, scene } from './testing.ts'

const { Alignment, AlignmentPosition, DisplayKind, Flex, Gap, Grid, GridDimension, GridDimensionList, Orientation } =
  P.Look
const gap = (column: number, row = column) => new Gap({ column: pixels(column), row: pixels(row) })
const tracks = (...values: P.Look.GridDimension[]) => new GridDimensionList(values)
const fixed = (length: number) => GridDimension.Unit(pixels(length))
const share = (number: number) => GridDimension.Fraction(new P.TorvelRuntime.TorvelUint8(number))
const same = (count: number, width: number, height: number) => Array.from({ length: count }, () => ({ width, height }))

test.each([
  ['Start', [0, 60, 120]],
  ['End', [130, 190, 250]],
  ['Center', [65, 125, 185]],
  ['Between', [0, 125, 250]],
  ['Evenly', [37.5, 125, 212.5]],
] as const)('aligns three boxes in a row and in a column: %s', (name, expected) => {
  const position = AlignmentPosition[name]()
  const row = new Flex({ gap: gap(10, 99), alignment: new Alignment({ horizontal: position }) })
  const column = new Flex({
    gap: gap(99, 10),
    alignment: new Alignment({ vertical: position, horizontal: AlignmentPosition.End() }),
    orientation: Orientation.Vertical(),
  })
  const inRow = getLayout(DisplayKind.Flex(row), same(3, 50, 20), { width: 300, height: 100 })!
  expect(inRow).toEqual(expected.map(x => ({ x, y: 0, width: 50, height: 100 })))
  const inColumn = getLayout(DisplayKind.Flex(column), same(3, 20, 50), { width: 100, height: 300 })!
  expect(inColumn).toEqual(expected.map(y => ({ x: 80, y, width: 20, height: 50 })))
})

test.each(['Center', 'End', 'Between', 'Evenly'] as const)('lets wide boxes overflow a row at its end: %s', name => {
  const position = AlignmentPosition[name]()
  const row = new Flex({ alignment: new Alignment({ horizontal: position, vertical: position }) })
  const slots = getLayout(DisplayKind.Flex(row), same(4, 100, 20), { width: 300, height: 10 })!
  expect(slots.map(({ x, y }) => [x, y])).toEqual([0, 100, 200, 300].map(x => [x, 0]))
})

test('aligns a single box to the start with the alignment Between', () => {
  const alignment = new Alignment({ horizontal: AlignmentPosition.Between() })
  const slots = getLayout(DisplayKind.Flex(new Flex({ alignment })), same(1, 50, 20), { width: 300, height: 9 })
  expect(slots![0]!.x).toBe(0)
})

test('repeats tracks as often as they fit', () => {
  const count = (track: P.Look.GridDimension, available: number, limit: number) =>
    expandAutoTracks([fixed(0), track], available, 10, limit).length - 1
  const [fill, fit] = [GridDimension.AutoFill(pixels(100)), GridDimension.AutoFit(pixels(100))]
  expect([count(fill, 360, 2), count(fit, 360, 2), count(fill, 10, 9)]).toEqual([3, 2, 1])
  expect(expandAutoTracks([GridDimension.AutoFill(pixels(0))], 300, 0, 5)).toHaveLength(1)
})

test('divides the space left by fixed tracks among fractional tracks', () => {
  expect(resolveTrackSizes([fixed(100), share(1), share(2)], 420, 10, [])).toEqual([100, 100, 200])
  expect(resolveTrackSizes([fixed(500), share(0), share(2)], 420, 10, [])).toEqual([500, 0, 0])
  expect(trackOffsets([100, 50, 30], 10)).toEqual([0, 110, 170])
})

test('fills a grid row by row', () => {
  const content = { width: 320, height: 320 }
  const columns = tracks(GridDimension.Auto(), share(1))
  const children = [80, 30, 120, 10, 10].map(width => ({ width, height: 7 }))
  const equal = getLayout(DisplayKind.Grid(new Grid({ columns, gap: gap(0, 10) })), children, content)!
  expect(equal.map(({ x, y, width, height }) => [x, y, width, height])).toEqual([
    [0, 0, 120, 100],
    [120, 0, 200, 100],
    [0, 110, 120, 100],
    [120, 110, 200, 100],
    [0, 220, 120, 100],
  ])
  const two = getLayout(DisplayKind.Grid(new Grid({ columns, rows: tracks(fixed(9), fixed(9)) })), children, content)!
  expect(two[4]).toEqual({ x: 0, y: 0, width: 120, height: 0 })
})

test('allows resizing only along automatic grid tracks', () => {
  const displayKind = DisplayKind.Grid(
    new Grid({ columns: tracks(fixed(9), GridDimension.Auto()), rows: tracks(fixed(9)) }),
  )
  const root = scene(box(100, 100, { displayKind }, box(1, 1), box(1, 1))).node()
  expect([0, 1].map(index => getGridResizePermission(root, index))).toEqual([
    { canResizeWidth: false, canResizeHeight: false },
    { canResizeWidth: true, canResizeHeight: false },
  ])
})
