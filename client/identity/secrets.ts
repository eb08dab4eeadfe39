/** Where secrets outlive the page: never in the clear. */
export interface Vault {
  load(): Promise<Record<string, string>>
  /** Null removes the secret. */
  save(key: string, secret: string | null): Promise<void>
}

let records: Record<string, string> = {}
let vault: Vault | null = null
let writing = Promise.resolve()

/** Called before the router exists, since its first decision needs to know who is signed in. */
export async function openSecrets(opened: Vault) {
  vault = opened
  records = await opened.load()
}

export const readSecret = (key: string) => records[key] ?? null

/**
 * Changes a secret of this window at once; the vault follows in the order of the calls. Without a vault nothing
 * outlives the program. All windows share the vault: it is left alone when what stands in it by then doesn't fit
 * `only`.
 */
export function writeSecret(
  key: string,
  secret: string | null,
  only?: (stored: Record<string, string>) => boolean,
): Promise<void> {
  if (secret === null) delete records[key]
  else records[key] = secret
  const write = writing.then(async () => {
    if (!vault || (only && !only(await vault.load()))) return
    await vault.save(key, secret)
  })
  writing = write.catch(() => {})
  return write
}
