import type * as P from '#protocol'
import type { Table } from './data/table.ts'

const ABOVE_ALL_IDS = 2 ** 32
/** Maximum size of the rows in a response, in bytes. Unlimited responses could fill the server's memory. */
const MAX_RESPONSE_BYTES = 4 * 1024 * 1024

/** Returns the options for reading the rows of one owner, highest ID first. */
export const latestFirst = (owner: number, limit?: number) => ({
  start: [owner, ABOVE_ALL_IDS],
  end: [owner],
  reverse: true,
  limit,
})

/**
 * Returns the rows of one owner, such as a group's messages, that match a boundary, sorted by ID. If they are larger
 * than `maxBytes`, returns only the latest ones; clients then request the others.
 */
export function rowsInBoundary<T extends P.TorvelRuntime.Type>(
  table: Table<[number, number], T>,
  owner: number,
  boundary: P.Data.Boundary,
  maxBytes = MAX_RESPONSE_BYTES,
) {
  const range = (start = 0, end = ABOVE_ALL_IDS, limit?: number) =>
    table.keys({ start: [owner, start], end: [owner, end], limit })
  const keysOf = (ids: number[]) => [...new Set(ids)].sort((a, b) => a - b).map((id): [number, number] => [owner, id])

  const keys = boundary.Match<[number, number][]>({
    All: () => range(),
    At: id => keysOf([id.value]),
    First: count => range(0, ABOVE_ALL_IDS, count.value),
    Last: count => table.keys(latestFirst(owner, count.value)).reverse(),
    Page: ({ pageIndex, pageSize }) =>
      range().slice(pageIndex.value * pageSize.value, (pageIndex.value + 1) * pageSize.value),
    Range: ({ start, end }) => range(start.value, end.value),
    Random: ids => keysOf(ids.values.map(id => id.value)),
    After: id => range(id.value + 1),
  })
  return table.getLast(keys, maxBytes)
}

/** Returns the ID after the latest row of one owner, starting with 0. */
export function nextRow(table: Table<[number, number], P.TorvelRuntime.Type>, owner: number) {
  for (const [[, id]] of table.range(latestFirst(owner, 1))) return id + 1
  return 0
}

/** Returns the IDs that a boundary lists, without duplicates. */
export function listedIds(boundary: P.Data.Boundary) {
  if (boundary.IsOfKind('At')) return [boundary.value.value]
  return boundary.IsOfKind('Random') ? [...new Set(boundary.value.values.map(id => id.value))] : []
}
