import { BaseFileSystemManager } from '../fileSystem.ts'
import type { FilesPlugin, PermissionState } from './plugins.ts'

export class PhoneFileSystemManager extends BaseFileSystemManager {
  constructor(private readonly plugin: FilesPlugin) {
    super()
  }
  hasBeenGrantedPermission(state: PermissionState) {
    return state === 'granted'
  }
  async hasPermission() {
    return this.hasBeenGrantedPermission((await this.plugin.permissions()).publicStorage)
  }
  async requestPermission() {
    if (await this.hasPermission()) return true
    return this.hasBeenGrantedPermission((await this.plugin.requestPermissions()).publicStorage)
  }
  async readFile(path: string) {
    return (await this.plugin.readFile({ path })).data
  }
  async writeFile(path: string, data: string) {
    await this.plugin.writeFile({ path, data, directory: 'data' })
  }
}
