import { shallowRef } from 'vue'
import { getVersionInformation } from '#client/util/version.ts'
import type { TextKey } from '../i18n/i18n.ts'

/** What this build is, once that is read: names of texts with their values. */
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
