import { shallowReactive } from 'vue'
import { saveOrAlert } from './autosave.ts'

/** Changes without a response from the server. They outlive their page, so that the user sees them after returning. */
const pendingChanges = shallowReactive(new Set<{ id: string; key: unknown; value: unknown }>())

interface Options<Table, Key, Value> {
  /** Identifies the settings, such as by account. */
  id: string
  /** Returns the stored table. */
  build(): Table
  set(table: Table, key: Key, value: Value): void
  /** Sends the whole table. Retries after an outage call `current` again. */
  save(current: () => Table): Promise<unknown>
}

/**
 * Manages settings that the server only accepts as a whole. Pending changes are applied to the stored table, so that
 * changes by others are shown at once and included in the next save.
 */
export function createOptimisticSettings<Table, Key, Value>({ id, build, set, save }: Options<Table, Key, Value>) {
  function current() {
    const table = build()
    for (const change of pendingChanges) if (change.id === id) set(table, change.key as Key, change.value as Value)
    return table
  }
  async function update(key: Key, value: Value) {
    const change = { id, key, value }
    pendingChanges.add(change)
    await saveOrAlert(() => save(current))
    pendingChanges.delete(change)
  }
  return { current, update }
}
