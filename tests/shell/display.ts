import { spawn } from 'node:child_process'
import { once } from 'node:events'

/** A display that nobody sees, with a number that is free and a window manager. */
export async function startDisplay() {
  const args = ['-displayfd', '3', '-screen', '0', '1920x1080x24', '-nolisten', 'tcp']
  const server = spawn('Xvfb', args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const name = `:${String(await firstWord(server, server.stdio[3]!)).trim()}`
  const manager = spawn('openbox', ['--sm-disable', '--startup', 'echo ready'], {
    stdio: ['ignore', 'pipe', 'ignore'],
    env: { ...process.env, DISPLAY: name },
  })
  await firstWord(manager, manager.stdout)
  return {
    name,
    stop() {
      manager.kill()
      server.kill()
    },
  }
}

async function firstWord(child: ReturnType<typeof spawn>, output: NodeJS.EventEmitter) {
  const failed = once(child, 'exit').then(() => Promise.reject(new Error(`${child.spawnfile} ended`)))
  failed.catch(() => {})
  const [word] = await Promise.race([once(output, 'data'), failed])
  return word
}
