/**
 * Starts the newest whole version of the program and stays beside it: when it ends for an update, the next one starts,
 * and when a release doesn't start, the version before it does. Releases change, this launcher doesn't: all it knows of
 * them is the `main` in their package.json and the two messages in launched.ts.
 */
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { LauncherMessage } from './launched.ts'
import { isNewer, setAside, versionsFolder, wholeVersions } from './versions.ts'

/** A version that hasn't said by then that it runs (in ms) is taken for one that doesn't start. */
const PATIENCE = 60_000

interface Run {
  started: boolean
  restart: boolean
  code: number
}

const readPackage = (folder: string) => JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))

export async function launch(home: string, args: string[], patience = PATIENCE): Promise<number> {
  const versions = versionsFolder(home)
  let stopped = false
  let running: ReturnType<typeof spawn> | undefined
  // A terminal sends Ctrl+C to the program too; all else must be handed on.
  process.on('SIGINT', () => (stopped = true))
  for (const signal of ['SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => {
      stopped = true
      running?.kill(signal)
    })
  }

  const run = (folder: string, onStarted: () => void) =>
    new Promise<Run>((resolve, reject) => {
      const loader = createRequire(join(folder, 'package.json')).resolve('tsx')
      const program = join(folder, readPackage(folder).main)
      const child = spawn(process.execPath, ['--import', pathToFileURL(loader).href, program, ...args], {
        stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
        env: { ...process.env, MIREVO_HOME: home },
      })
      running = child
      const told = { started: false, restart: false }
      const timer = setTimeout(() => child.kill('SIGKILL'), patience)
      child.on('message', (message: LauncherMessage) => {
        told[message] = true
        if (message !== 'started') return
        clearTimeout(timer)
        onStarted()
      })
      child.on('error', reject)
      child.on('exit', code => {
        clearTimeout(timer)
        resolve({ ...told, code: code ?? 1 })
      })
    })

  async function runNewest() {
    const own: string = readPackage(home).version
    const failed: string[] = []
    // Only once another version runs is it sure that the release was at fault, and not this machine.
    const blame = () => {
      for (const version of failed.splice(0)) setAside(versions, version)
    }
    for (const version of wholeVersions(versions).filter(version => isNewer(version, own))) {
      console.log(`Version ${version} starts, from ${versions}`)
      const end = await run(join(versions, version), blame).catch(error => {
        console.error(error)
        return { started: false, restart: false, code: 1 }
      })
      if (end.started || end.code === 0 || stopped) return end
      console.error(`Version ${version} doesn’t start: the one before it does instead.`)
      failed.push(version)
    }
    return run(home, blame)
  }

  for (;;) {
    const end = await runNewest()
    if (!end.restart || stopped) return end.code
  }
}
