import { expect, it } from 'vitest'
import { browserVault } from './vaults.ts'

const request = <T>(asked: IDBRequest<T>) =>
  new Promise<T>((done, failed) => {
    asked.onsuccess = () => done(asked.result)
    asked.onerror = () => failed(asked.error)
  })
/** Returns all values that the page has stored in IndexedDB. */
async function storedValues() {
  const values: any[] = []
  for (const { name } of await indexedDB.databases()) {
    const db = await request(indexedDB.open(name!))
    for (const store of db.objectStoreNames)
      values.push(...(await request(db.transaction(store).objectStore(store).getAll())))
    db.close()
  }
  return values
}

it('keeps secrets across page loads, encrypted with a key that cannot be exported', async () => {
  const [first, second] = [browserVault(), browserVault()]
  await Promise.all([first.save('requester', 'the token'), second.save('device', 'the device')])
  expect(await browserVault().load()).toEqual({ requester: 'the token', device: 'the device' })

  const values = await storedValues()
  const key = values.find(value => value instanceof CryptoKey)!
  expect(key.extractable).toBe(false)
  const texts = values.filter(({ bytes }) => bytes).map(({ bytes }) => new TextDecoder().decode(bytes))
  expect(texts).toHaveLength(2)
  expect(texts.join()).not.toContain('the ')

  await first.save('requester', null)
  expect(await browserVault().load()).toEqual({ device: 'the device' })
})
