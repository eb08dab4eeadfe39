import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { QualifiedRequester } from './requesterStorage.ts'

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
    return unbuilt()
  }
  get body(): FormData {
    return unbuilt()
  }
  async compress(): Promise<void> {
    unbuilt()
  }
  async upload(): Promise<void> {
    unbuilt()
  }
}
