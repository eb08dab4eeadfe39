import { shallowRef } from 'vue'
import { getVersionInformation } from '#client/util/version.ts'
import type { TextKey } from '../i18n/i18n.ts'

/** Returns the version details of this build with their text keys, or null until they are loaded. */
export function useVersionFields() {
  const fields = shallowRef<{ name: TextKey; value: string }[] | null>(null)
  getVersionInformation().then(({ versionNumber, build, buildDate }) => {
    fields.value = [
      { name: 'modules.settings.appInformation.version', value: versionNumber },
      { name: 'modules.settings.appInformation.build', value: build },
      { name: 'modules.settings.appInformation.buildDate', value: buildDate },
    ]
  })
  return fields
}
