/** Compares the protocol's speed with other formats, and measures its size in a built page. Part of `npm run bench`. */
import { measureSize } from './size.ts'
import { measureSpeed } from './speed.ts'

console.table(measureSpeed())
console.table(await measureSize())
