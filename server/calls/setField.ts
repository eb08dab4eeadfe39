import type { TorvelRuntime } from '#protocol'

type Change = TorvelRuntime.TorvelUnion<Record<string, unknown>>

/** Of a kind, or of a change, the field of that name. */
export const fieldOf = (name: string) => name.charAt(0).toLowerCase() + name.slice(1)

/** Applies a change that carries the new value of the field with its name: `StatusMessage` sets `statusMessage`. */
export function setField(record: TorvelRuntime.Type, change: object) {
  const { is, value } = change as Change
  Object.assign(record, { [fieldOf(is)]: value })
}
