import { unbuilt } from '../../unbuilt.ts'

export type PermissionScope = 'all' | 'any' | 'camera' | 'photo'

export abstract class BaseCameraManager {
  abstract hasCameraPermission(): Promise<boolean>
  abstract hasPhotoPermission(): Promise<boolean>
  abstract requestAllPermissions(): Promise<{ camera: boolean; photo: boolean }>
  abstract requestCameraPermission(): Promise<boolean>
  abstract requestPhotoPermission(): Promise<boolean>
  /** Null when the user chose none. */
  abstract requestPhoto(): Promise<File | null>
  withEnsuredPermissions<T>(
    _scope: PermissionScope,
    _action: () => Promise<T>,
    _options: { location?: string } = {},
  ): Promise<T> {
    return unbuilt()
  }
}

/** Set at start-up: a file picker on the desktop. */
export const getCameraManager: () => BaseCameraManager | null = () => null
