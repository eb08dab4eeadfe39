import type { Data } from '../data/data.ts'

/** What a new store starts with. */
export function seed(_data: Data) {}
