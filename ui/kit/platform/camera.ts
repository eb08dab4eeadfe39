import { ACCEPTED_IMAGE_TYPES } from '#client/images.ts'
import { UserFacingError } from '#client/util/errors.ts'
import { orDefault } from '#client/util/text.ts'

export type PermissionScope = 'all' | 'any' | 'camera' | 'photo'

const REFUSALS: Record<PermissionScope, { asked: string; refused: string }> = {
  all: { asked: 'your camera and photos', refused: 'both camera and photo' },
  any: { asked: 'either your camera or your photos', refused: 'either camera or photo' },
  camera: { asked: 'your camera', refused: 'camera' },
  photo: { asked: 'your photos', refused: 'photo' },
}

export abstract class BaseCameraManager {
  abstract hasCameraPermission(): Promise<boolean>
  abstract hasPhotoPermission(): Promise<boolean>
  abstract requestAllPermissions(): Promise<{ camera: boolean; photo: boolean }>
  abstract requestCameraPermission(): Promise<boolean>
  abstract requestPhotoPermission(): Promise<boolean>
  /** Returns the photo, or null if the user selected none. */
  abstract requestPhoto(): Promise<File | null>

  async withEnsuredPermissions<T>(
    scope: PermissionScope,
    action: () => Promise<T>,
    { location }: { location?: string } = {},
  ): Promise<T> {
    if (await this.isGranted(scope)) return action()
    const { asked, refused } = REFUSALS[scope]
    throw UserFacingError.fromLocation(
      orDefault(location, 'BaseCameraManager/withEnsuredPermission'),
      `You must provide permission for Mirevo to access ${asked} in order to do this.`,
      `User has not provided ${refused} permissions.`,
    )
  }
  private async isGranted(scope: PermissionScope) {
    if (scope === 'camera') return this.requestCameraPermission()
    if (scope === 'photo') return this.requestPhotoPermission()
    if (scope === 'any' && ((await this.hasCameraPermission()) || (await this.hasPhotoPermission()))) return true
    const { camera, photo } = await this.requestAllPermissions()
    return scope === 'all' ? camera && photo : camera || photo
  }
}

/** Camera manager for desktops, where the user selects a picture file instead of taking a photo. */
export class BrowserCameraManager extends BaseCameraManager {
  private input: HTMLInputElement | null = null
  private isAsking = false

  async hasCameraPermission() {
    const status = await navigator.permissions?.query({ name: 'camera' })
    return !status || status.state === 'granted'
  }
  hasPhotoPermission = async () => true
  requestPhotoPermission = async () => true
  requestCameraPermission = async () => false
  requestAllPermissions = async () => ({ camera: false, photo: true })

  async requestPhoto() {
    // After a second click, the browser would open another picker as soon as the first one is closed.
    if (this.isAsking) return null
    this.isAsking = true
    const input = this.renewInput()
    const photo = await new Promise<File | null>(resolve => {
      input.addEventListener('change', () => resolve(input.files?.[0] ?? null))
      input.addEventListener('cancel', () => resolve(null))
      input.addEventListener('error', error => {
        console.error(error)
        resolve(null)
      })
      input.click()
    })
    this.isAsking = false
    return photo
  }
  /** Replaces the input, since a used one sends no event when the same file is selected again. */
  private renewInput() {
    this.input?.remove()
    this.input = document.createElement('input')
    this.input.type = 'file'
    this.input.accept = ACCEPTED_IMAGE_TYPES.join(',')
    this.input.tabIndex = -1
    this.input.ariaHidden = 'true'
    this.input.style.cssText = 'position: fixed; top: -9999px; left: -9999px'
    document.body.append(this.input)
    return this.input
  }
}

let manager: BaseCameraManager = new BrowserCameraManager()
export const getCameraManager = (): BaseCameraManager | null => manager
export function setCameraManager(given: BaseCameraManager) {
  manager = given
}
