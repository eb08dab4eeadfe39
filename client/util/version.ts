import { formatLongDateTime } from './dates.ts'

interface VersionInformation {
  build: string
  commit: string
  buildDate: string
  lastWhatsNew: string
  versionNumber: string
}

/** Returns the version information of this build, or placeholders during development. */
export async function getVersionInformation(): Promise<VersionInformation> {
  try {
    const { commit, date, lastWhatsNew, version } = await import('./build.ts')
    const build = commit.slice(0, 7)
    const buildDate = formatLongDateTime(new Date(date))
    return { build, commit: build, buildDate, lastWhatsNew, versionNumber: version }
  } catch (error) {
    console.error(error)
    const buildDate = formatLongDateTime(new Date())
    return { build: 'DEV', commit: 'DEV', buildDate, lastWhatsNew: 'DEV', versionNumber: 'DEV' }
  }
}
