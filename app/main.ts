/** Entry point of the installed program. `npm start` opens the same shell together with a local server. */
import { onShutdownRequest } from './shutdown.ts'
import { userFolder } from './settings.ts'
import { startShell } from './start.ts'
import { reportReady } from './updates/launcherChannel.ts'

const shell = await startShell(userFolder()).catch(error => {
  console.error(error.message)
  process.exit(1)
})
onShutdownRequest(() => shell?.quit())
await reportReady()
await shell?.ended
process.exit()
