import type * as P from '#protocol'
import type { Table } from './data/table.ts'

/** Above any id. */
const AFTER_ALL = 2 ** 32
/** In bytes. Answers without an end could fill the server's memory. */
const LONGEST_ANSWER = 4 * 1024 * 1024

/** The rows of one owner from the latest id down. */
export const latestFirst = (owner: number, limit?: number) => ({
  start: [owner, AFTER_ALL],
  end: [owner],
  reverse: true,
  limit,
})

/**
 * The rows of one owner, such as a group's messages, that a boundary names, in the order of their ids. Of more than
 * `bytes` only the latest: clients ask on for the others.
 */
export function rowsWithin<T extends P.TorvelRuntime.Type>(
  table: Table<[number, number], T>,
  owner: number,
  boundary: P.Data.Boundary,
  bytes = LONGEST_ANSWER,
) {
  const range = (start = 0, end = AFTER_ALL, limit?: number) =>
    table.keys({ start: [owner, start], end: [owner, end], limit })
  const those = (ids: number[]) => [...new Set(ids)].sort((a, b) => a - b).map((id): [number, number] => [owner, id])

  const keys = boundary.Match<[number, number][]>({
    All: () => range(),
    At: id => those([id.value]),
    First: count => range(0, AFTER_ALL, count.value),
    Last: count => table.keys(latestFirst(owner, count.value)).reverse(),
    Page: ({ pageIndex, pageSize }) =>
      range().slice(pageIndex.value * pageSize.value, (pageIndex.value + 1) * pageSize.value),
    Range: ({ start, end }) => range(start.value, end.value),
    Random: ids => those(ids.values.map(id => id.value)),
    After: id => range(id.value + 1),
  })
  return table.getLast(keys, bytes)
}

/** The id after the latest row of one owner, from 0 on. */
export function nextRow(table: Table<[number, number], P.TorvelRuntime.Type>, owner: number) {
  for (const [[, id]] of table.range(latestFirst(owner, 1))) return id + 1
  return 0
}

/** The ids that a boundary lists, each once. */
export function listedIds(boundary: P.Data.Boundary) {
  if (boundary.IsOfKind('At')) return [boundary.value.value]
  return boundary.IsOfKind('Random') ? [...new Set(boundary.value.values.map(id => id.value))] : []
}
