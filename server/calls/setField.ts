import type { TorvelRuntime } from '#protocol'

type Change = TorvelRuntime.TorvelUnion<Record<string, unknown>>

/** Returns the name of the field that belongs to a kind or a change. */
export const fieldOf = (name: string) => name.charAt(0).toLowerCase() + name.slice(1)

/** Sets the field that a change is named after: `StatusMessage` sets `statusMessage`. */
export function setField(record: TorvelRuntime.Type, change: object) {
  const { is, value } = change as Change
  Object.assign(record, { [fieldOf(is)]: value })
}
