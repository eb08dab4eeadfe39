import * as P from '#protocol'
import type { AnyId } from '../util/ids.ts'

const { Boundary, Count, End, Page, PageIndex, PageSize, Range, Start, ValueId, ValueIdList, ValueIdSet } = P.Data

export const toValueId = (id: AnyId) =>
  id instanceof ValueId ? id : new ValueId(typeof id === 'number' ? id : id.value)
export const toValueIdSet = (ids: Iterable<AnyId>) => new ValueIdSet(Array.from(ids, toValueId))

/** Which part of a list a request asks for. */
export const BoundaryBuilder = {
  All: () => Boundary.All(),
  After: (id: AnyId) => Boundary.After(toValueId(id)),
  At: (id: AnyId) => Boundary.At(toValueId(id)),
  First: (n: number) => Boundary.First(new Count(n)),
  Last: (n: number) => Boundary.Last(new Count(n)),
  Page: (index: number, size: number) => Boundary.Page(new Page(new PageIndex(index), new PageSize(size))),
  /** Exactly these, in this order. */
  Random: (ids: Iterable<AnyId>) => Boundary.Random(new ValueIdList(Array.from(ids, toValueId))),
  Range: (start: number, end: number) => Boundary.Range(new Range(new Start(start), new End(end))),
}

/** What is still to be asked for, if anything: a long answer ends before the oldest entries that were wanted. */
export function restOf(boundary: P.Data.Boundary, received: number[]): P.Data.Boundary | null {
  const oldest = Math.min(...received)
  if (boundary.IsOfKind('Random')) {
    const older = boundary.value.values.filter(({ value }) => value < oldest)
    return older.length ? BoundaryBuilder.Random(older) : null
  }
  const missing = boundary.IsOfKind('Last') ? boundary.value.value - received.length : 0
  const start = boundary.IsOfKind('Range') ? boundary.value.start.value : Math.max(0, oldest - missing)
  return start < oldest ? BoundaryBuilder.Range(start, oldest) : null
}
