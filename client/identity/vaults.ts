import { openDatabase, runInTransaction } from '../util/database.ts'
import { logError } from '../util/errors.ts'
import type { Vault } from './secrets.ts'

/** Returns the desktop shell's vault, which uses the system's key store, or null if either is missing. */
const shellVault = () => (globalThis as { shellSecrets?: Vault }).shellSecrets ?? null

interface EncryptedSecret {
  name: string
  iv: Uint8Array<ArrayBuffer>
  bytes: ArrayBuffer
}
const CIPHER = 'AES-GCM'

/** Creates the vault for pages without the desktop shell. It encrypts secrets with a key that can't be exported. */
export function browserVault(): Vault {
  const database = openDatabase('mirevo-secrets', { keys: {}, records: { keyPath: 'name' } })
  const key = database.then(findKey)
  key.catch(() => {})
  return {
    async load() {
      const db = await database
      const encrypted = await runInTransaction<EncryptedSecret[]>(db, 'records', 'readonly', records =>
        records.getAll(),
      )
      const secrets: Record<string, string> = {}
      for (const { name, iv, bytes } of encrypted)
        try {
          const text = await crypto.subtle.decrypt({ name: CIPHER, iv }, await key, bytes)
          secrets[name] = new TextDecoder().decode(text)
        } catch (error) {
          logError(error)
        }
      return secrets
    },
    async save(name, secret) {
      const db = await database
      if (secret === null) {
        await runInTransaction(db, 'records', 'readwrite', records => records.delete(name))
        return
      }
      const iv = crypto.getRandomValues(new Uint8Array(12))
      const bytes = await crypto.subtle.encrypt({ name: CIPHER, iv }, await key, new TextEncoder().encode(secret))
      await runInTransaction(db, 'records', 'readwrite', records =>
        records.put({ name, iv, bytes } satisfies EncryptedSecret),
      )
    },
  }
}

async function findKey(db: IDBDatabase): Promise<CryptoKey> {
  const readKey = () => runInTransaction<CryptoKey | undefined>(db, 'keys', 'readonly', keys => keys.get('key'))
  const existing = await readKey()
  if (existing) return existing
  const created = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt'])
  // This fails if another page has already added a key, which is used then.
  await runInTransaction(db, 'keys', 'readwrite', keys => keys.add(created, 'key')).catch(() => {})
  return (await readKey())!
}

export const findVault = (): Vault => shellVault() ?? browserVault()
