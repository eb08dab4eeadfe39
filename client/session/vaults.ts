import { unbuilt } from '../unbuilt.ts'
import type { Vault } from './secrets.ts'

/** The desktop shell's. */
export const shellVault: () => Vault = unbuilt

/** For a page in a plain browser: encrypted with a key that can't be exported. */
export const browserVault: () => Vault = unbuilt

/** The one that this page can use. */
export const findVault: () => Vault = unbuilt
