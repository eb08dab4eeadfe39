import * as P from '#protocol'
import { requester } from '../identity/requester.ts'
import { withDeadline } from '../util/deadline.ts'
import { LocatedError, logError, logWarning } from '../util/errors.ts'
import { BOOT_TIMEOUT } from './boot.ts'
import { ping } from './heartbeat.ts'
import { connectionPhase, sessionIsBack } from './phase.ts'
import { reloadChats } from './reloadChats.ts'
import { onClientConnect } from './session.ts'
import { isServerHere, socketConnection } from './socket.ts'

export const MAX_RECONNECT_ATTEMPTS = 4
export const RECONNECT_ATTEMPT_TIMEOUT = 1000
const MANUAL_RECONNECT_TIMEOUT = 2000
/** Pauses between the attempts behind the notice, in milliseconds: each is twice as long as the one before. */
const FIRST_PAUSE = 5000
const LONGEST_PAUSE = 60_000

/** The attempts that are being made. */
let loop: Promise<void> | null = null

/** Brings the session back after its connection was lost. */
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
  giveUp()
}

let nextAttempt: ReturnType<typeof setTimeout> | undefined
/** From here on the user decides when to try again. The page does so, too, but ever more rarely. */
export function giveUp(pause = FIRST_PAUSE): void {
  connectionPhase.value = 'gaveUp'
  clearTimeout(nextAttempt)
  nextAttempt = setTimeout(
    async () => {
      const isWanted = () => connectionPhase.value === 'gaveUp'
      if (isWanted() && !(await tryAgain()) && isWanted()) giveUp(Math.min(2 * pause, LONGEST_PAUSE))
    },
    // Not all pages at once: they have lost the same server at the same moment.
    pause * (0.75 + Math.random() / 2),
  )
}

let current: Promise<boolean> | null = null
/**
 * Makes one attempt at a time: whoever asks meanwhile shares its outcome. An attempt that fails takes its whole time.
 */
function attemptReconnect(ms: number): Promise<boolean> {
  const time = new Promise(resolve => setTimeout(resolve, ms))
  current ??= startSocket(ms)
    .then(isBack => isBack || time.then(() => false))
    .finally(() => {
      current = null
    })
  return current
}

/** Opens the socket within the given time, and resumes the session, which has a patience of its own. */
function startSocket(ms: number): Promise<boolean> {
  return new Promise(answer => {
    const timer = setTimeout(answer, ms, false)
    const fail = (error: unknown) => {
      logError(error)
      answer(false)
    }
    const resume = async () => {
      clearTimeout(timer)
      await onClientConnect()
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

async function tryAgain(): Promise<boolean> {
  // A socket that is open, but has brought nothing during the earlier attempts, is dead: a new one takes its place.
  if (socketConnection.isConnected && performance.now() - P.lastHeard() > BOOT_TIMEOUT) socketConnection.stop()
  const isBack = await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)
  // A handshake that the earlier attempts left behind counts as hanging by now, and this attempt begins it anew.
  return isBack || (P.isConnecting() && (await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)))
}

/** The user's own attempt, or that of a page whose network is back. */
export async function manualReconnect(): Promise<boolean> {
  if (globalThis.navigator?.onLine === false && !isServerHere()) return false
  // An attempt that is being made may have begun before there was a server.
  if (connectionPhase.value !== 'online') return (await current) || tryAgain()
  if (await isAlive()) return true
  socketConnection.stop()
  await reconnect()
  return connectionPhase.value === 'online'
}
/** Resumes the session on a new socket, whatever has become of the old one. */
export async function resetWS(): Promise<void> {
  socketConnection.stop()
  if (!(await manualReconnect())) throw new LocatedError('Connection/resetWS', 'The session was not resumed.')
}
/** Whether the server answers anything, be it a refusal. */
async function isAlive() {
  const asked = performance.now()
  const ask = () => P.AccountPing(requester.value ?? new P.Auth.Requester())
  await withDeadline(ask, MANUAL_RECONNECT_TIMEOUT).catch(logWarning)
  return socketConnection.isConnected && P.lastHeard() >= asked
}

/** Finds out whether the connection is alive, at moments after which it may have gone without a word. */
export async function checkConnection(): Promise<void> {
  if (connectionPhase.value === 'gaveUp') await manualReconnect()
  else if (connectionPhase.value !== 'online') await reconnect()
  else await ping()
}
