import { unbuilt } from '../unbuilt.ts'
import type { Vault } from './secrets.ts'

/** The desktop shell's `shellSecrets`, which keeps them in the system's key store; none without either. */
export const shellVault = () => (globalThis as { shellSecrets?: Vault }).shellSecrets ?? null

/** For a page without the shell's: encrypted with a key that can't be exported. */
export const browserVault: () => Vault = unbuilt

export const findVault = (): Vault => shellVault() ?? browserVault()
