/** Stores the page's secrets in the system's key store. The page accesses it as `shellSecrets`. */
export type Secrets = Record<'load' | 'save', (...args: unknown[]) => Promise<unknown>>

/** Linux also has a key store in the kernel, which loses everything at the end of a session. */
const LASTING = { linux: { store: 'secret-service' } } as const

/** Returns null if no key store is available: the page then stores its secrets itself, encrypted. */
export async function openKeyStore(service: string): Promise<Secrets | null> {
  try {
    const { AsyncEntry, findCredentialsAsync } = await import('@napi-rs/keyring')
    const entry = (key: string) => new AsyncEntry(service, key, LASTING)
    await entry('probe').getPassword()
    return {
      async load() {
        const found = await findCredentialsAsync(service)
        return Object.fromEntries(found.map(({ account, password }) => [account, password]))
      },
      async save(key, secret) {
        if (typeof key !== 'string' || (secret !== null && typeof secret !== 'string'))
          throw new TypeError('A secret must be a string, or null to delete it.')
        if (secret === null) await entry(key).deleteCredential()
        else await entry(key).setPassword(secret)
      },
    }
  } catch {
    console.log('The system has no key store available. The page stores its secrets itself, encrypted.')
    return null
  }
}
