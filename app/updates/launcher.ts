/**
 * Starts the newest complete version of a program and keeps running: it restarts the program after an update, and
 * starts the previous version if a release fails to start.
 * Updates don't replace this launcher. It depends only on the program's path within a release and on the messages in
 * launcherChannel.ts.
 */
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { LauncherMessage } from './launcherChannel.ts'
import { isNewer, markFailed, versionsFolder, completeVersions } from './versions.ts'

/** Time from a release's first visible window until it must be ready, in milliseconds. */
const READY_TIMEOUT = 60_000
/** Time until a release must show its first window, in milliseconds. */
const WINDOW_TIMEOUT = 20_000
/** Time until a program that was asked to end is killed, in milliseconds. */
const EXIT_TIMEOUT = 15_000
const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const

interface Program {
  /** Folder of the installed version. Downloaded versions are in a folder inside it. */
  home: string
  /** Path of the program within each version. */
  path: string
  args: string[]
}

interface Run {
  seen: boolean
  started: boolean
  restart: boolean
  /** Whether the launcher was asked to end while the program was running. */
  stopped: boolean
  code: number
}

function run({ home, path, args }: Program, folder: string, onStarted: () => void) {
  const loader = createRequire(join(folder, 'package.json')).resolve('tsx')
  const child = spawn(process.execPath, ['--import', pathToFileURL(loader).href, join(folder, path), ...args], {
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
    env: { ...process.env, MIREVO_HOME: home },
  })
  const end: Run = { seen: false, started: false, restart: false, stopped: false, code: 1 }

  let timer: NodeJS.Timeout | undefined
  function killAfter(timeout: number) {
    clearTimeout(timer)
    if (folder !== home) timer = setTimeout(() => child.kill('SIGKILL'), timeout)
  }
  killAfter(WINDOW_TIMEOUT)
  child.on('message', (message: LauncherMessage) => {
    end[message] = true
    if (message === 'seen') killAfter(READY_TIMEOUT)
    if (message !== 'started') return
    clearTimeout(timer)
    onStarted()
  })

  /** Closes the channel to the program, which makes it exit properly. On Windows, a signal would kill it. */
  function stop() {
    end.stopped = true
    if (!child.connected) return
    child.disconnect()
    clearTimeout(timer)
    timer = setTimeout(() => child.kill('SIGKILL'), EXIT_TIMEOUT)
  }
  for (const signal of SIGNALS) process.on(signal, stop)

  return new Promise<Run>((resolve, reject) => {
    child.on('error', reject)
    child.on('exit', code => {
      clearTimeout(timer)
      for (const signal of SIGNALS) process.off(signal, stop)
      resolve({ ...end, code: code ?? 1 })
    })
  })
}

async function runNewest(program: Program): Promise<Run> {
  const own: string = JSON.parse(readFileSync(join(program.home, 'package.json'), 'utf8')).version
  const versions = versionsFolder(program.home)
  const failed: string[] = []
  // Marks releases as failed only once another version runs: until then, this machine may be the cause.
  function markFailures() {
    for (const version of failed.splice(0)) markFailed(versions, version)
  }
  for (const version of completeVersions(versions).filter(version => isNewer(version, own))) {
    console.log(`Starting version ${version} from ${versions}`)
    try {
      const end = await run(program, join(versions, version), markFailures)
      if (end.started || end.stopped || end.code === 0) return end
    } catch (error) {
      console.error(error)
    }
    console.error(`Version ${version} failed to start. Starting the previous version instead.`)
    failed.push(version)
  }
  return run(program, program.home, markFailures)
}

/** Runs the newest version until it exits without requesting a restart. Returns its exit code. */
export async function launch(program: Program) {
  for (;;) {
    const { restart, stopped, code } = await runNewest(program)
    if (!restart || stopped) return code
  }
}
