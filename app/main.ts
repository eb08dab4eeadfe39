/** Entry point of the installed program. `npm start` opens the same shell together with a local server. */
import { whenAskedToEnd } from './ending.ts'
import { userFolder } from './settings.ts'
import { startShell } from './start.ts'
import { reportStart } from './updates/launched.ts'

const shell = await startShell(userFolder()).catch(error => {
  console.error(error.message)
  process.exit(1)
})
whenAskedToEnd(() => shell?.quit())
await reportStart()
await shell?.ended
process.exit()
