import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useConnectionStore } from '#client/session/connection.ts'
import { socketConnection } from '#client/session/socket.ts'
import { eventBus } from '../../base/eventBus.ts'
import { PhoneCameraManager } from './PhoneCameraManager.ts'
import { PhoneFileSystemManager } from './PhoneFileSystemManager.ts'
import { PhoneKeyboardManager } from './PhoneKeyboardManager.ts'
import { BACKGROUND_GRACE, PhonePlatformManager } from './PhonePlatformManager.ts'
import type { CameraPlugin, FilesPlugin, KeyboardPlugin, PermissionState } from './plugins.ts'

beforeEach(() => setActivePinia(createPinia()))

function fakeCamera(camera: PermissionState, photos: PermissionState, asked = camera) {
  return {
    permissions: async () => ({ camera, photos }),
    requestPermissions: vi.fn(async () => ({ camera: asked, photos })),
    getPhoto: vi.fn(async () => ({ base64String: btoa('picture'), format: 'jpeg' })),
  } satisfies CameraPlugin
}

test('does not request a permission again that was granted at least in part', async () => {
  const plugin = fakeCamera('granted', 'limited')
  expect(await new PhoneCameraManager(plugin).requestAllPermissions()).toEqual({ camera: true, photo: true })
  expect(plugin.requestPermissions).not.toHaveBeenCalled()
})

test('returns a photo as a file, and takes none without any permission', async () => {
  const photo = await new PhoneCameraManager(fakeCamera('prompt', 'denied', 'granted')).requestPhoto()
  expect([photo.type, await photo.text()]).toEqual(['image/jpeg', 'picture'])

  const refused = fakeCamera('prompt', 'denied', 'denied')
  await expect(new PhoneCameraManager(refused).requestPhoto()).rejects.toThrow('either your camera or your photos')
  expect(refused.getPhoto).not.toHaveBeenCalled()
})

test('requires the full permission for files', async () => {
  const permissions = async () => ({ publicStorage: 'limited' as const })
  const files = new PhoneFileSystemManager({ permissions, requestPermissions: permissions } as unknown as FilesPlugin)
  await expect(files.withEnsuredPermissions(async () => {})).rejects.toThrow('access your files')
  expect(await files.convertToBase64('text')).toBe('text')
  expect(await files.convertToBase64(new Blob(['a'], { type: 'text/plain' }))).toBe('data:text/plain;base64,YQ==')
})

test('keeps the socket during a short time in the background, and restarts it after a long one', async () => {
  vi.useFakeTimers()
  let connected = true
  vi.spyOn(socketConnection, 'isConnected', 'get').mockImplementation(() => connected)
  const stop = vi.spyOn(socketConnection, 'stop').mockImplementation(() => void (connected = false))
  const connection = useConnectionStore()
  const start = vi.spyOn(socketConnection, 'start').mockImplementation(() => void (connected = true))
  let turn!: (state: { isActive: boolean }) => void
  new PhonePlatformManager({ onStateChange: async listener => void (turn = listener) })

  turn({ isActive: false })
  expect(connection.isPaused).toBe(true)
  vi.advanceTimersByTime(BACKGROUND_GRACE - 1)
  turn({ isActive: true })
  vi.advanceTimersByTime(BACKGROUND_GRACE)
  expect([connection.isPaused, stop.mock.calls.length, start.mock.calls.length]).toEqual([false, 0, 0])

  turn({ isActive: false })
  vi.advanceTimersByTime(BACKGROUND_GRACE)
  expect(connected).toBe(false)
  turn({ isActive: true })
  expect(connected).toBe(true)
  vi.useRealTimers()
})

test('emits the height of the keyboard, and scrolls the focused field into view', () => {
  const listeners: Record<string, (keyboard: { keyboardHeight: number }) => void> = {}
  const setStyle = vi.fn(async () => {})
  const keyboard: KeyboardPlugin = {
    on: async (event, listener) => void (listeners[event] = listener),
    setStyle,
  }
  new PhoneKeyboardManager(keyboard)
  expect(setStyle).toHaveBeenCalledWith('light')

  const heard = vi.fn()
  eventBus.on('*', heard)
  const intoView = vi.spyOn(document.body, 'scrollIntoView').mockImplementation(() => {})
  listeners.willShow!({ keyboardHeight: 300 })
  listeners.didShow!({ keyboardHeight: 300 })
  eventBus.off('*', heard)
  expect(heard.mock.calls).toEqual([
    ['KEYBOARD_WILL_SHOW', { keyboardHeight: 300 }],
    ['KEYBOARD_DID_SHOW', { keyboardHeight: 300 }],
  ])
  expect(intoView).toHaveBeenCalledOnce()
})
