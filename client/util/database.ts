/** Opens an IndexedDB database and creates the given object stores if it is new. */
export function openDatabase(name: string, stores: Record<string, IDBObjectStoreParameters>): Promise<IDBDatabase> {
  const request = indexedDB.open(name, 1)
  request.onupgradeneeded = () => {
    for (const [store, parameters] of Object.entries(stores)) request.result.createObjectStore(store, parameters)
  }
  return outcome(request)
}

/** Reads or changes an object store. Resolves once a change is on disk, so that it survives a crash of the browser. */
export async function runInTransaction<T>(
  db: IDBDatabase,
  store: string,
  mode: 'readonly' | 'readwrite',
  act: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const transaction = db.transaction(store, mode, { durability: 'strict' })
  const completed = new Promise<void>((done, failed) => {
    transaction.oncomplete = () => done()
    transaction.onabort = () => failed(transaction.error)
  })
  const [result] = await Promise.all([outcome(act(transaction.objectStore(store))), completed])
  return result
}

const outcome = <T>(request: IDBRequest<T>) =>
  new Promise<T>((done, failed) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => failed(request.error)
  })
