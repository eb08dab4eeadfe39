/**
 * Starts the newest whole version of a program and stays beside it: when it ends for an update, the next one starts,
 * and when a release doesn't start, the version before it does. Releases change, this launcher doesn't: all it knows of
 * them is where the program lies in them, and the messages in launched.ts.
 */
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { LauncherMessage } from './launched.ts'
import { isNewer, setAside, versionsFolder, wholeVersions } from './versions.ts'

/** A release that hasn't said by then (in ms) that it runs is taken for one that doesn't start. */
const PATIENCE = 60_000
/** So long it may take without anything to be seen of it. */
const BLIND_PATIENCE = 20_000
/** So long a program may take to end. */
const END_PATIENCE = 15_000
const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const

interface Program {
  /** The folder of the version that was installed, with the others beside it. */
  home: string
  /** Where the program lies in each version. */
  path: string
  args: string[]
}

interface Run {
  seen: boolean
  started: boolean
  restart: boolean
  /** The launcher was asked to end meanwhile. */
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
  function waitFor(patience: number) {
    clearTimeout(timer)
    if (folder !== home) timer = setTimeout(() => child.kill('SIGKILL'), patience)
  }
  waitFor(BLIND_PATIENCE)
  child.on('message', (message: LauncherMessage) => {
    end[message] = true
    if (message === 'seen') waitFor(PATIENCE)
    if (message !== 'started') return
    clearTimeout(timer)
    onStarted()
  })

  /** The program ends in good order when its channel to the launcher closes. A signal would kill it on Windows. */
  function stop() {
    end.stopped = true
    if (!child.connected) return
    child.disconnect()
    clearTimeout(timer)
    timer = setTimeout(() => child.kill('SIGKILL'), END_PATIENCE)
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
  // Only once another version runs is it sure that the release was at fault, and not this machine.
  function blame() {
    for (const version of failed.splice(0)) setAside(versions, version)
  }
  for (const version of wholeVersions(versions).filter(version => isNewer(version, own))) {
    console.log(`Version ${version} starts, from ${versions}`)
    try {
      const end = await run(program, join(versions, version), blame)
      if (end.started || end.stopped || end.code === 0) return end
    } catch (error) {
      console.error(error)
    }
    console.error(`Version ${version} doesn’t start: the one before it does instead.`)
    failed.push(version)
  }
  return run(program, program.home, blame)
}

/** Returns the exit code of the version that ran last. */
export async function launch(program: Program) {
  for (;;) {
    const { restart, stopped, code } = await runNewest(program)
    if (!restart || stopped) return code
  }
}
