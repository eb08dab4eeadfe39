import { spawn } from 'node:child_process'
import { DevTools } from './devtools.ts'

const FLAGS = [
  '--remote-debugging-pipe',
  '--enable-unsafe-extension-debugging',
  '--no-startup-window',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-sync',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-quic',
  '--disable-features=Translate,MediaRouter,OptimizationHints',
  '--password-store=basic',
  // Notification sounds have to play without a click.
  '--autoplay-policy=no-user-gesture-required',
  '--class=Mirevo',
]

export interface Browser {
  devTools: DevTools
  processId: number
  /** Resolves to the exit code, or to null if the browser was killed or didn't start. */
  exit: Promise<number | null>
}

/** Starts the browser without a window. The browser exits when its pipe closes, so it never outlives this process. */
export function launch(program: string, profile: string, { onX11 }: { onX11: boolean }): Browser {
  const flags = [...FLAGS, `--user-data-dir=${profile}`]
  if (onX11) flags.push('--ozone-platform=x11')
  // As root, the browser doesn't run with its sandbox. The second flag hides the warning about this in each window.
  if (process.getuid?.() === 0) flags.push('--no-sandbox', '--test-type')
  // Keep Ctrl+C and a closed terminal from reaching the browser, which would exit before its pages have saved their
  // drafts. On Windows neither reaches it, and the browser exits with this process anyway.
  const detached = process.platform !== 'win32'
  const child = spawn(program, flags, { detached, stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
  /** Ends the browser even if it isn't reading its pipe yet, for example while it shows a prompt in its own window. */
  function endGroup() {
    try {
      process.kill(-child.pid!, 'SIGTERM')
    } catch {
      // The browser has already exited or never started.
    }
  }
  if (detached) {
    process.once('exit', endGroup)
    child.once('exit', () => process.off('exit', endGroup))
  }
  const exit = new Promise<number | null>(resolve => {
    child.once('exit', resolve)
    child.once('error', () => resolve(null))
  })
  return { devTools: new DevTools(child), processId: child.pid!, exit }
}
