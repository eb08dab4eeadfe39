import type { QualifiedRequester } from '../identity/requesterStorage.ts'
import { settings, urlOnHost } from '../settings.ts'
import { LocatedError, logWarning, UserFacingError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { compressImage } from './compressImage.ts'

/** Quality of compressed images, from 0 to 1. */
const QUALITY = 0.6

/** Sends the file of an asset to the server. */
export class AssetUploader {
  requester: QualifiedRequester
  assetId: AnyId
  file: File
  options: { compress?: boolean }
  constructor(requester: QualifiedRequester, assetId: AnyId, file: File, options: { compress?: boolean } = {}) {
    this.requester = requester
    this.assetId = assetId
    this.file = file
    this.options = options
  }
  get headers(): Record<string, string> {
    const { identity, token } = this.requester
    return {
      MirAccountID: String(identity.accountId.value),
      MirAssetID: String(idValue(this.assetId)),
      MirDeviceID: String(identity.deviceId.value),
      MirEmailID: String(identity.emailId.value),
      MirToken: token.value,
    }
  }
  get body() {
    try {
      const form = new FormData()
      form.append('file', this.file)
      return form
    } catch (error) {
      console.error('GET BODY ERROR: ', error)
      throw error
    }
  }
  async compress() {
    if (this.file.type.startsWith('image')) this.file = await compressImage(this.file, QUALITY)
    else
      logWarning(
        new LocatedError('AssetUploader/compress', 'Image compression was requested for a file that is not an image.'),
      )
  }
  async upload() {
    if (this.options.compress) await this.compress()
    const { headers, body } = this
    const response = await fetch(urlOnHost(settings.webHost, '/asset'), { method: 'POST', headers, body })
    if (response.status === 201) return
    if (response.status === 503) {
      await logResponse(response, 'Error returned from response: ')
      throw new UserFacingError('Image uploading is currently unavailable.  Please try again later.')
    }
    await logResponse(response, 'Unexpected image upload response: ')
    throw UserFacingError.fromLocation(
      'AssetUploader/upload',
      'An unexpected error occurred while trying to upload this file.',
      `Received a response status of: [${response.status}]`,
    )
  }
}

async function logResponse(response: Response, heading: string) {
  try {
    console.error(heading, await response.text())
  } catch {
    console.error('Unable to get error message from response.')
  }
}
