import { setCameraManager } from '../camera.ts'
import { PhoneCameraManager } from './PhoneCameraManager.ts'
import { PhoneKeyboardManager } from './PhoneKeyboardManager.ts'
import { PhonePlatformManager } from './PhonePlatformManager.ts'
import type { PhonePlugins } from './plugins.ts'

/** Sets up the phone features. Must be called once when the page starts, after its stores were created. */
export function startPhone({ app, badges, camera, keyboard }: PhonePlugins) {
  setCameraManager(new PhoneCameraManager(camera))
  new PhonePlatformManager(app, badges)
  new PhoneKeyboardManager(keyboard)
}
