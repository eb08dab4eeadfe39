/** Stores secrets across page loads, never in plain text. */
export interface Vault {
  load(): Promise<Record<string, string>>
  /** Null removes the secret. */
  save(key: string, secret: string | null): Promise<void>
}

let records: Record<string, string> = {}
let vault: Vault | null = null
let writing = Promise.resolve()

/** Loads the secrets. Call it before creating the router, whose first navigation depends on the signed-in user. */
export async function loadSecrets(newVault: Vault) {
  vault = newVault
  records = await newVault.load()
}

export const readSecret = (key: string) => records[key] ?? null

/**
 * Changes a secret in this window immediately, and then in the vault, in the order of the calls. Without a vault,
 * secrets are kept in memory only. All windows share the vault, so `condition` can cancel the write after checking the
 * secrets that the vault contains at that time.
 */
export function writeSecret(
  key: string,
  secret: string | null,
  condition?: (stored: Record<string, string>) => boolean,
): Promise<void> {
  if (secret === null) delete records[key]
  else records[key] = secret
  const write = writing.then(async () => {
    if (!vault || (condition && !condition(await vault.load()))) return
    await vault.save(key, secret)
  })
  writing = write.catch(() => {})
  return write
}
