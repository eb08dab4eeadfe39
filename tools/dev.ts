/** `npm run dev`: the local server, and the page as its source stands. */
import { join } from 'node:path'
import { createServer } from 'vite'
import { startServer } from '#server/start.ts'

const server = await startServer({ port: 0, data: join(import.meta.dirname, '../data'), log: console.log })
process.env.MIREVO_SERVER = server.address
const page = await createServer({ server: { port: Number(process.env.PORT ?? 5173) } })
await page.listen()
page.printUrls()
console.log(`  Components: ${page.resolvedUrls?.local[0]}components.html\n  Mail: ${page.resolvedUrls?.local[0]}mail`)
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, async () => {
    await page.close()
    await server.close()
    process.exit()
  })
