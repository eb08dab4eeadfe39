import type { Type } from './type.ts'

/** What a struct is built from: any subset of its fields. */
export type TorvelFields<T> = Omit<T, keyof Type>
