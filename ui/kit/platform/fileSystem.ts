import { LocatedError, UserFacingError } from '#client/util/errors.ts'
import { orDefault } from '#client/util/text.ts'

/** Converts a blob to a data URL. */
export function convertBlobToBase64String(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onerror = () => reject(reader.error)
    reader.onload = () =>
      typeof reader.result === 'string'
        ? resolve(reader.result)
        : reject(new LocatedError('convertBlobToBase64String', 'File Reader did not return a string.'))
    reader.readAsDataURL(blob)
  })
}

export abstract class BaseFileSystemManager {
  abstract hasPermission(): Promise<boolean>
  abstract requestPermission(): Promise<boolean>

  async withEnsuredPermissions<T>(action: () => Promise<T>, { location }: { location?: string } = {}): Promise<T> {
    if ((await this.hasPermission()) || (await this.requestPermission())) return action()
    throw UserFacingError.fromLocation(
      orDefault(location, 'BaseFileSystemManager/withEnsuredPermissions'),
      'You must provide permission for Mirevo to access your files in order to do this.',
      'User has not provided file system permissions.',
    )
  }
  async convertToBase64(data: string | Blob) {
    return typeof data === 'string' ? data : convertBlobToBase64String(data)
  }
}
