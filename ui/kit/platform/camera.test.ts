import { expect, test, vi } from 'vitest'
import { BrowserCameraManager, type PermissionScope } from './camera.ts'

test.each<[PermissionScope, string | null]>([
  ['all', 'your camera and photos in'],
  ['any', null],
  ['camera', 'your camera in'],
  ['photo', null],
])('checks the permission "%s" on a desktop', async (scope, refusal) => {
  const action = vi.fn(async () => 'done')
  const run = new BrowserCameraManager().withEnsuredPermissions(scope, action, { location: ' ' })
  if (refusal === null) return expect(await run).toBe('done')
  const error = await run.catch(error => error)
  expect(error.message).toContain(refusal)
  expect(error.cause.message).toContain('[BaseCameraManager/withEnsuredPermission]')
  expect(action).not.toHaveBeenCalled()
})

test('opens one file picker at a time, and returns the picture or null', async () => {
  const manager = new BrowserCameraManager()
  const picker = () => document.querySelector<HTMLInputElement>('input[type=file]')!
  const cancelled = manager.requestPhoto()
  picker().dispatchEvent(new Event('cancel'))
  expect(await cancelled).toBeNull()

  const chosen = manager.requestPhoto()
  expect(await manager.requestPhoto()).toBeNull()
  expect(document.querySelectorAll('input[type=file]')).toHaveLength(1)
  const photo = new File(['x'], 'x.png')
  Object.defineProperty(picker(), 'files', { value: [photo] })
  picker().dispatchEvent(new Event('change'))
  expect(await chosen).toBe(photo)
})
