import { shallowReactive } from 'vue'
import { saveInPlace } from './saveInPlace.ts'

/** What users have set and the server has not answered. It outlives its page: whoever comes back finds it there. */
const unanswered = shallowReactive(new Set<{ about: string; key: unknown; value: unknown }>())

interface Options<Table, Key, Value> {
  /** Whose settings they are. */
  about: string
  /** The table as it is stored. */
  build(): Table
  set(table: Table, key: Key, value: Value): void
  /** Sends the whole table. What is sent again after an outage is put together anew. */
  save(current: () => Table): Promise<unknown>
}

/**
 * Settings that the server takes only all at once. Those that were changed here and not answered lie over what is
 * stored, so that whatever others change meanwhile is shown at once and sent along.
 */
export function settingsTable<Table, Key, Value>({ about, build, set, save }: Options<Table, Key, Value>) {
  function current() {
    const table = build()
    for (const change of unanswered) if (change.about === about) set(table, change.key as Key, change.value as Value)
    return table
  }
  async function update(key: Key, value: Value) {
    const change = { about, key, value }
    unanswered.add(change)
    await saveInPlace(() => save(current))
    unanswered.delete(change)
  }
  return { current, update }
}
