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
  // The sound of a notification comes without a click before it.
  '--autoplay-policy=no-user-gesture-required',
  '--class=Mirevo',
]

export interface Browser {
  devTools: DevTools
  processId: number
  /** Its exit code, once it has left; null when it was killed or never began. */
  exit: Promise<number | null>
}

/** Starts the browser without a window. It ends with us: when its pipe closes, it leaves. */
export function launch(program: string, profile: string, { onX11 }: { onX11: boolean }): Browser {
  const flags = [...FLAGS, `--user-data-dir=${profile}`]
  if (onX11) flags.push('--ozone-platform=x11')
  // The browser refuses its sandbox to root, and the second flag keeps it from saying so in each window.
  if (process.getuid?.() === 0) flags.push('--no-sandbox', '--test-type')
  // Ctrl+C and a closed terminal are for us alone: told by them, the browser would leave before its pages have kept what
  // was typed. On Windows it hears neither, and ends with us anyway.
  const detached = process.platform !== 'win32'
  const child = spawn(program, flags, { detached, stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
  /**
   * Ends the browser also where it doesn't listen to its pipe yet, as while it asks something in a window of its own.
   */
  function endGroup() {
    try {
      process.kill(-child.pid!, 'SIGTERM')
    } catch {
      // The browser has just ended, or never began.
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
