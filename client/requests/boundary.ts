import * as P from '#protocol'
import type { AnyId } from '../util/ids.ts'

const { Boundary, Count, End, Page, PageIndex, PageSize, Range, Start, ValueId, ValueIdList, ValueIdSet } = P.Data

export const toValueId = (id: AnyId) =>
  id instanceof ValueId ? id : new ValueId(typeof id === 'number' ? id : id.value)
export const toValueIdSet = (ids: Iterable<AnyId>) => new ValueIdSet(Array.from(ids, toValueId))

/** Creates boundaries, which select the part of a list that a request returns. */
export const BoundaryBuilder = {
  All: () => Boundary.All(),
  After: (id: AnyId) => Boundary.After(toValueId(id)),
  At: (id: AnyId) => Boundary.At(toValueId(id)),
  First: (n: number) => Boundary.First(new Count(n)),
  Last: (n: number) => Boundary.Last(new Count(n)),
  Page: (index: number, size: number) => Boundary.Page(new Page(new PageIndex(index), new PageSize(size))),
  /** Selects exactly these IDs, in this order. */
  Random: (ids: Iterable<AnyId>) => Boundary.Random(new ValueIdList(Array.from(ids, toValueId))),
  Range: (start: number, end: number) => Boundary.Range(new Range(new Start(start), new End(end))),
}
