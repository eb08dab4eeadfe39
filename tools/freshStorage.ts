/** Test files in a browser follow each other in the same one: each would begin with what those before it have kept. */
for (const { name } of await indexedDB.databases()) {
  await new Promise((done, failed) =>
    Object.assign(indexedDB.deleteDatabase(name!), { onsuccess: done, onerror: failed }),
  )
}
localStorage.clear()
sessionStorage.clear()

export {}
