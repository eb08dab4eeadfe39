import { setCameraManager } from '../camera.ts'
import { PhoneCameraManager } from './PhoneCameraManager.ts'
import { PhoneKeyboardManager } from './PhoneKeyboardManager.ts'
import { PhonePlatformManager } from './PhonePlatformManager.ts'
import type { PhonePlugins } from './plugins.ts'

/** Called once when the page starts on a phone, after its stores are there. */
export function startPhone({ app, badges, camera, keyboard }: PhonePlugins) {
  setCameraManager(new PhoneCameraManager(camera))
  new PhonePlatformManager(app, badges)
  new PhoneKeyboardManager(keyboard)
}
