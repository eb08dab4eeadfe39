import * as P from '#protocol'
import { withDeadline } from '../util/deadline.ts'
import { logError } from '../util/errors.ts'
import { BOOT_TIMEOUT } from './boot.ts'
import { ping } from './heartbeat.ts'
import { connectionPhase, sessionIsBack } from './phase.ts'
import { reloadChats } from './reloadChats.ts'
import { resumeSession } from './session.ts'
import { socketConnection } from './socket.ts'

export const MAX_RECONNECT_ATTEMPTS = 4
export const RECONNECT_ATTEMPT_TIMEOUT = 1000
const MANUAL_RECONNECT_TIMEOUT = 2000

/** The attempts that are being made. */
let loop: Promise<void> | null = null

/** Brings the session back after its connection was lost. When that fails, the user decides when to try again. */
export async function reconnect(): Promise<void> {
  if (connectionPhase.value === 'gaveUp') return
  connectionPhase.value = 'reconnecting'
  loop ??= runReconnectionLoop().finally(() => {
    loop = null
  })
  await loop
}

async function runReconnectionLoop(): Promise<void> {
  for (let attempt = 0; attempt < MAX_RECONNECT_ATTEMPTS; attempt++) {
    if (await attemptReconnect(RECONNECT_ATTEMPT_TIMEOUT)) return
    if (connectionPhase.value !== 'reconnecting') return
  }
  connectionPhase.value = 'gaveUp'
}

let current: Promise<boolean> | null = null
/** One at a time: whoever asks meanwhile shares its outcome. One that fails takes its whole time. */
function attemptReconnect(ms: number): Promise<boolean> {
  const time = new Promise(resolve => setTimeout(resolve, ms))
  current ??= startSocket(ms)
    .then(isBack => isBack || time.then(() => false))
    .finally(() => {
      current = null
    })
  return current
}

/** The time is for the socket to open. Once it has, the session's own patience counts. */
function startSocket(ms: number): Promise<boolean> {
  return new Promise(answer => {
    const timer = setTimeout(answer, ms, false)
    const fail = (error: unknown) => {
      logError(error)
      answer(false)
    }
    const resume = async () => {
      clearTimeout(timer)
      await resumeSession()
      sessionIsBack()
      reloadChats().catch(logError)
      answer(true)
    }
    const onDisconnect = () => {
      answer(false)
      reconnect().catch(logError)
    }
    try {
      socketConnection.start({ onConnect: () => void resume().catch(fail), onDisconnect })
    } catch (error) {
      fail(error)
    }
  })
}

/** The user's own attempt, or that of a page whose network is back. */
export async function manualReconnect(): Promise<boolean> {
  if (globalThis.navigator?.onLine === false) return false
  if (connectionPhase.value !== 'online') {
    // One on which the attempts have heard nothing won't do better now.
    if (socketConnection.isConnected && Date.now() - P.lastHeard() > BOOT_TIMEOUT) socketConnection.stop()
    const isBack = await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)
    // By now a handshake that was left over from the attempts hangs, and begins anew.
    return isBack || (P.isConnecting() && (await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)))
  }
  if (await isAlive()) return true
  socketConnection.stop()
  await reconnect()
  return connectionPhase.value === 'online'
}
async function isAlive() {
  const asked = Date.now()
  await withDeadline(ping, MANUAL_RECONNECT_TIMEOUT).catch(logError)
  return socketConnection.isConnected && P.lastHeard() >= asked
}

/** For moments after which the connection may have gone without a word. */
export async function checkConnection(): Promise<void> {
  if (connectionPhase.value === 'online') await ping()
  else if (connectionPhase.value === 'gaveUp') await manualReconnect()
  else await reconnect()
}
