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
  const child = spawn(program, flags, { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
  const exit = new Promise<number | null>(resolve => {
    child.once('exit', resolve)
    child.once('error', () => resolve(null))
  })
  return { devTools: new DevTools(child), processId: child.pid!, exit }
}
