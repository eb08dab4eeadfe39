import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const PERIOD = 1000

/** Parents and commands by process id; none where `ps` can't tell, as on Windows. */
async function listProcesses() {
  const columns = ['pid=', 'ppid=', 'args='].flatMap(column => ['-o', column])
  const listed = promisify(execFile)('ps', ['-A', ...columns], { maxBuffer: 2 ** 26 })
  const { stdout } = await listed.catch(() => ({ stdout: '' }))
  const lines = stdout.matchAll(/^ *(\d+) +(\d+) (.*)$/gm)
  return new Map(Array.from(lines, ([, id, parent, command]) => [Number(id), { parent: Number(parent), command }]))
}

/** Our parent and whoever is above it, up to the `npm` that a person started: one npm may have started another. */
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
    // A process that may not be asked is alive, and somebody else's.
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

/** npm and its shell end without a word to what they started: once one of them is gone, this process ends as if asked to. */
export async function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return
  const above = await npmAbove()
  setInterval(() => {
    // Unlike a signal, this asks on Windows, too.
    if (!above.every(isAlive)) process.emit('SIGTERM', 'SIGTERM')
  }, PERIOD).unref()
}
