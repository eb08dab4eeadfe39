/** Opens a database of this page, with an object store for each name. */
export function openDatabase(name: string, stores: Record<string, IDBObjectStoreParameters>): Promise<IDBDatabase> {
  const request = indexedDB.open(name, 1)
  request.onupgradeneeded = () => {
    for (const [store, parameters] of Object.entries(stores)) request.result.createObjectStore(store, parameters)
  }
  return outcome(request)
}

/** Reads or changes a store. Done when a change is on the disk, where it outlives also a browser that is killed. */
export async function transact<T>(
  db: IDBDatabase,
  store: string,
  mode: 'readonly' | 'readwrite',
  act: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const transaction = db.transaction(store, mode, { durability: 'strict' })
  const kept = new Promise<void>((done, failed) => {
    transaction.oncomplete = () => done()
    transaction.onabort = () => failed(transaction.error)
  })
  const [result] = await Promise.all([outcome(act(transaction.objectStore(store))), kept])
  return result
}

const outcome = <T>(request: IDBRequest<T>) =>
  new Promise<T>((done, failed) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => failed(request.error)
  })
