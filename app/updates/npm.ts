import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** Time between two checks, in milliseconds. */
const PERIOD = 1000

/** Returns the parent and the command of each process, by process ID. Empty without `ps`, as on Windows. */
async function listProcesses() {
  const columns = ['pid=', 'ppid=', 'args='].flatMap(column => ['-o', column])
  const listed = promisify(execFile)('ps', ['-A', ...columns], { maxBuffer: 2 ** 26 })
  const { stdout } = await listed.catch(() => ({ stdout: '' }))
  const lines = stdout.matchAll(/^ *(\d+) +(\d+) (.*)$/gm)
  return new Map(Array.from(lines, ([, id, parent, command]) => [Number(id), { parent: Number(parent), command }]))
}

/** Returns the IDs of the parent processes up to the outermost `npm`, since one npm may have started another. */
async function npmAbove() {
  const processes = await listProcesses()
  const above = [process.ppid]
  for (let found = processes.get(process.ppid); found?.parent; found = processes.get(found.parent))
    above.push(found.parent)
  const first = above.findLastIndex(id => processes.get(id)?.command?.startsWith('npm '))
  return above.slice(0, Math.max(first, 0) + 1)
}

function isAlive(id: number) {
  try {
    return process.kill(id, 0)
  } catch (error) {
    // EPERM means that the process exists but belongs to another user.
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

/** Ends this process after npm or its shell has ended, since neither signals the processes that it started. */
export async function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return
  const above = await npmAbove()
  setInterval(() => {
    // Unlike a real signal, this also calls the listeners on Windows.
    if (!above.every(isAlive)) process.emit('SIGTERM', 'SIGTERM')
  }, PERIOD).unref()
}
