import { LocatedError } from '#client/util/errors.ts'
import { BaseCameraManager } from '../camera.ts'
import type { CameraPlugin, PermissionState } from './plugins.ts'

const LOCATION = 'PhoneCameraManager/requestPhoto'

export class PhoneCameraManager extends BaseCameraManager {
  constructor(private readonly plugin: CameraPlugin) {
    super()
  }
  /** Access to a selection of the photos is sufficient. */
  hasBeenGrantedPermission(state: PermissionState) {
    return state === 'granted' || state === 'limited'
  }
  async hasCameraPermission() {
    return this.hasBeenGrantedPermission((await this.plugin.permissions()).camera)
  }
  async hasPhotoPermission() {
    return this.hasBeenGrantedPermission((await this.plugin.permissions()).photos)
  }
  async requestCameraPermission() {
    if (await this.hasCameraPermission()) return true
    return this.hasBeenGrantedPermission((await this.plugin.requestPermissions(['camera'])).camera)
  }
  async requestPhotoPermission() {
    if (await this.hasPhotoPermission()) return true
    return this.hasBeenGrantedPermission((await this.plugin.requestPermissions(['photos'])).photos)
  }
  async requestAllPermissions() {
    if ((await this.hasCameraPermission()) && (await this.hasPhotoPermission())) return { camera: true, photo: true }
    const { camera, photos } = await this.plugin.requestPermissions(['camera', 'photos'])
    return { camera: this.hasBeenGrantedPermission(camera), photo: this.hasBeenGrantedPermission(photos) }
  }
  requestPhoto() {
    return this.withEnsuredPermissions('any', () => this.takePhoto(), { location: LOCATION })
  }
  private async takePhoto() {
    const { base64String, format } = await this.plugin.getPhoto({
      allowEditing: false,
      presentation: 'popover',
      quality: 90,
      result: 'base64',
      source: 'prompt',
    })
    if (!base64String) throw new LocatedError(LOCATION, 'No base64String returned.')
    const bytes = Uint8Array.from(atob(base64String), character => character.charCodeAt(0))
    return new File([bytes], `${Date.now()}.${format}`, { type: `image/${format === 'jpg' ? 'jpeg' : format}` })
  }
}
