/**
 * `node readAll.mjs FOLDER` reads a whole store and exits with 3 if the store is damaged. This is a separate program,
 * since reading a damaged store may crash the process.
 */
import { open } from 'lmdb'

try {
  const root = open({ path: process.argv[2], maxDbs: 64, readOnly: true })
  for (const name of [...root.getKeys()]) for (const _ of root.openDB({ name, encoding: 'binary' }).getRange());
  await root.close()
} catch (error) {
  // The server itself reports all other errors, such as missing permissions for the folder.
  if (/MDB_(INVALID|CORRUPTED|PAGE_NOTFOUND)/.test(error.message)) process.exit(3)
}
