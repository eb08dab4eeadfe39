/**
 * `node readAll.mjs FOLDER` reads a whole store, and ends with 3 when it is damaged. The system may end whoever reads
 * such a store, so this is a program of its own.
 */
import { open } from 'lmdb'

try {
  const root = open({ path: process.argv[2], maxDbs: 64, readOnly: true })
  for (const name of [...root.getKeys()]) for (const _ of root.openDB({ name, encoding: 'binary' }).getRange());
  await root.close()
} catch (error) {
  // All else, like a folder that isn't ours, is told by the server itself.
  if (/MDB_(INVALID|CORRUPTED|PAGE_NOTFOUND)/.test(error.message)) process.exit(3)
}
