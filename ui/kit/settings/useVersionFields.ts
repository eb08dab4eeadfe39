import { shallowRef } from 'vue'
import { getVersionInformation, type VersionInformation } from '#client/util/version.ts'

/** What this build is, once that is read: names of texts with their values. */
export function useVersionFields() {
  const fields = shallowRef<{ name: string; value: string }[] | null>(null)
  getVersionInformation().then(({ versionNumber, build, buildDate }: VersionInformation) => {
    fields.value = Object.entries({ version: versionNumber, build, buildDate }).map(([name, value]) => ({
      name: `modules.settings.appInformation.${name}`,
      value,
    }))
  })
  return fields
}
