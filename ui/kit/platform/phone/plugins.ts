/** The types below describe the phone features that the page uses. The app that hosts the page provides them. */
export type PermissionState = 'granted' | 'limited' | 'denied' | 'prompt'

export interface CameraPlugin {
  permissions(): Promise<Record<'camera' | 'photos', PermissionState>>
  requestPermissions(wanted: ('camera' | 'photos')[]): Promise<Record<'camera' | 'photos', PermissionState>>
  getPhoto(options: {
    allowEditing: boolean
    presentation: 'popover'
    quality: number
    result: 'base64'
    /** The user chooses between the camera and the photo library. */
    source: 'prompt'
  }): Promise<{ base64String?: string; format: string }>
}
export interface FilesPlugin {
  permissions(): Promise<{ publicStorage: PermissionState }>
  requestPermissions(): Promise<{ publicStorage: PermissionState }>
  readFile(options: { path: string }): Promise<{ data: string | Blob }>
  writeFile(options: { path: string; data: string; directory: 'data' }): Promise<unknown>
}
export interface AppPlugin {
  onStateChange(listener: (state: { isActive: boolean }) => void): Promise<unknown>
}
export interface AddressesPlugin {
  /** Listens to the URLs that open the app. */
  onOpened(listener: (address: string) => void): Promise<unknown>
}
export interface BadgesPlugin {
  clear(): Promise<void>
}
export interface KeyboardPlugin {
  on(
    event: 'didHide' | 'willHide' | 'didShow' | 'willShow',
    listener: (keyboard: { keyboardHeight: number }) => void,
  ): Promise<unknown>
  setStyle(style: 'dark' | 'light'): Promise<void>
}
export interface PhonePlugins {
  addresses: AddressesPlugin
  app: AppPlugin
  badges?: BadgesPlugin
  camera: CameraPlugin
  files: FilesPlugin
  keyboard: KeyboardPlugin
}
