/** The installed program. `npm start` opens the same shell with a local server beside it. */
import { userFolder } from './settings.ts'
import { startShell } from './start.ts'
import { reportStart } from './updates/launched.ts'

const shell = await startShell(userFolder()).catch(error => {
  console.error(error.message)
  process.exit(1)
})
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => shell?.quit())
await reportStart()
await shell?.ended
process.exit()
