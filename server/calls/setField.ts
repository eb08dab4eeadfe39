import type { TorvelRuntime } from '#protocol'

type Change = TorvelRuntime.TorvelUnion<Record<string, unknown>>

/** Applies a change that carries the new value of the field with its name: `StatusMessage` sets `statusMessage`. */
export function setField(record: TorvelRuntime.Type, change: object) {
  const { is, value } = change as Change
  Object.assign(record, { [is[0]!.toLowerCase() + is.slice(1)]: value })
}
