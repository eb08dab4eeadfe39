import { mkdtempSync, readlinkSync, rmSync, symlinkSync } from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { machineId } from './machineId.ts'
import { noteLock, renameLock } from './profileLock.ts'

vi.mock('./machineId.ts', () => ({ machineId: vi.fn(async () => 'this machine') }))

test.each([
  ['this machine', `${hostname()}-12`],
  ['another machine', 'older-name-12'],
])('with an old host name, the lock of %s becomes %s', async (machine, expected) => {
  const profile = mkdtempSync(join(tmpdir(), 'mirevo-profile-'))
  onTestFinished(() => rmSync(profile, { recursive: true }))
  const lock = join(profile, 'SingletonLock')
  symlinkSync('older-name-12', lock)
  vi.mocked(machineId).mockResolvedValueOnce(machine)
  await noteLock(profile)
  await renameLock(profile)
  expect(readlinkSync(lock)).toBe(expected)
})
