/** `npm run bench`: how fast the protocol is beside others, and what it weighs in a built page. */
import { measureSize } from './size.ts'
import { measureSpeed } from './speed.ts'

console.table(measureSpeed())
console.table(await measureSize())
