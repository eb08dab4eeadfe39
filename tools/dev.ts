/** `npm run dev`: starts the local server and serves the page from its source. */
import { join } from 'node:path'
import { createServer, type Plugin } from 'vite'
import { onShutdownRequest } from '#app/shutdown.ts'
import { endWithNpm } from '#app/updates/npm.ts'
import { FolderInUse } from '#server/data/folderInUse.ts'
import { type RunningServer, startServer } from '#server/start.ts'

/** Reloads the page when client code changes: Vite would replace the components but keep the old stores. */
const freshStores: Plugin = {
  name: 'fresh-stores',
  handleHotUpdate({ modules, server }) {
    if (!modules.some(({ url }) => url.startsWith('/client/'))) return
    server.ws.send({ type: 'full-reload' })
    return []
  },
}

let server: RunningServer | undefined
try {
  server = await startServer({ port: 0, data: join(import.meta.dirname, '../data'), log: console.log })
  process.env.MIREVO_SERVER = server.address
} catch (error) {
  if (!(error instanceof FolderInUse)) throw error
  console.log(error.message)
  process.env.MIREVO_SERVER = error.address
}
const page = await createServer({ plugins: [freshStores], server: { port: Number(process.env.PORT ?? 5173) } })
await page.listen()
page.printUrls()
console.log(`  Components: ${page.resolvedUrls?.local[0]}components.html\n  Mail: ${page.resolvedUrls?.local[0]}mail`)
void endWithNpm()
onShutdownRequest(async () => {
  await page.close()
  await server?.close()
  process.exit()
})
