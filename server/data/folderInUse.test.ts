import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startServer } from '../start.ts'
import { FolderInUse } from './folderInUse.ts'

test('allows only one server per folder, but another one for a copy of the folder', async () => {
  const root = mkdtempSync(join(tmpdir(), 'mirevo-in-use-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const start = (name: string) => startServer({ port: 0, data: join(root, name), empty: true })

  const first = await start('data')
  await expect(start('data')).rejects.toEqual(new FolderInUse(first.address))
  cpSync(join(root, 'data'), join(root, 'copy'), { recursive: true })
  const ofCopy = await start('copy')
  await first.close()
  const next = await start('data')
  await Promise.all([ofCopy.close(), next.close()])
})

test('lets only one of two servers use a folder when both start at the same time', async () => {
  const data = mkdtempSync(join(tmpdir(), 'mirevo-in-use-'))
  onTestFinished(() => rmSync(data, { recursive: true }))
  const starts = await Promise.allSettled([1, 2].map(() => startServer({ port: 0, data, empty: true })))
  const [server, ...others] = starts.flatMap(start => (start.status === 'fulfilled' ? [start.value] : []))
  await server!.close()
  expect(others).toEqual([])
  expect(starts).toContainEqual({ status: 'rejected', reason: new FolderInUse(server!.address) })
})
