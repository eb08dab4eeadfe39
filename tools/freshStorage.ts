/** Clears the browser's storage before each test file, since all test files run in the same browser. */
for (const { name } of await indexedDB.databases()) {
  await new Promise((done, failed) =>
    Object.assign(indexedDB.deleteDatabase(name!), { onsuccess: done, onerror: failed }),
  )
}
localStorage.clear()
sessionStorage.clear()

export {}
