import { unbuilt } from '../unbuilt.ts'

/** What travels in place of a password. */
export const hashPassword: (password: string) => Promise<string> = unbuilt
