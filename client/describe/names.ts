import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

/** The name behind an id, or words for an unknown one, which `capitalize` starts with a capital. */
type Resolver = (id?: AnyId | null, options?: { capitalize?: boolean }) => Promise<string>

/** These two may ask the server; the others know what the page knows. */
export const resolveAccountName: Resolver = unbuilt
export const resolveGroupName: Resolver = unbuilt
export const resolveCatalogName: Resolver = unbuilt
export const resolveCreationName: Resolver = unbuilt
export const resolveCreationListName: Resolver = unbuilt
export const resolveEmojiName: Resolver = unbuilt
export const resolvePlayName: Resolver = unbuilt
export const resolveProductName: Resolver = unbuilt
export const resolveReactablesName: Resolver = unbuilt
export const resolveWalletName: Resolver = unbuilt
