import * as P from '#protocol'
import { requester } from '../identity/requester.ts'
import { withDeadline } from '../util/deadline.ts'
import { LocatedError, logError, logWarning } from '../util/errors.ts'
import { BOOT_TIMEOUT } from './boot.ts'
import { ping } from './heartbeat.ts'
import { connectionPhase, onSessionRestored } from './phase.ts'
import { reloadChats } from './reloadChats.ts'
import { onClientConnect } from './session.ts'
import { isServerLocal, socketConnection } from './socket.ts'

export const MAX_RECONNECT_ATTEMPTS = 4
/** Time limit for an automatic attempt, in milliseconds. */
export const RECONNECT_ATTEMPT_TIMEOUT = 1000
/** Time limit for an attempt of the user, in milliseconds. */
const MANUAL_RECONNECT_TIMEOUT = 2000
/** Pauses between background attempts, in milliseconds. Each is twice as long as the previous one. */
const FIRST_PAUSE = 5000
const LONGEST_PAUSE = 60_000

/** The current series of attempts. */
let loop: Promise<void> | null = null

/** Restores the session after its connection was lost. */
export async function reconnect(): Promise<void> {
  if (connectionPhase.value === 'retryingInBackground') return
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
  retryInBackground()
}

let nextAttempt: ReturnType<typeof setTimeout> | undefined
/** Ends the quick attempts and lets the user reconnect. Continues in the background, at growing intervals. */
export function retryInBackground(pause = FIRST_PAUSE): void {
  connectionPhase.value = 'retryingInBackground'
  clearTimeout(nextAttempt)
  nextAttempt = setTimeout(
    async () => {
      const isWanted = () => connectionPhase.value === 'retryingInBackground'
      if (isWanted() && !(await tryAgain()) && isWanted()) retryInBackground(Math.min(2 * pause, LONGEST_PAUSE))
    },
    // Randomize the pause, since all clients lose the same server at the same moment.
    pause * (0.75 + Math.random() / 2),
  )
}

let current: Promise<boolean> | null = null
/** Tries to reconnect. Concurrent calls share one attempt. A failed attempt always takes the full time. */
function attemptReconnect(ms: number): Promise<boolean> {
  const time = new Promise(resolve => setTimeout(resolve, ms))
  current ??= startSocket(ms)
    .then(isBack => isBack || time.then(() => false))
    .finally(() => {
      current = null
    })
  return current
}

/** Opens the socket within the given time, then resumes the session, which has its own time limit. */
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
      onSessionRestored()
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
  // An open socket that received nothing during the earlier attempts is dead, so replace it.
  if (socketConnection.isConnected && performance.now() - P.lastReceivedAt() > BOOT_TIMEOUT) socketConnection.stop()
  const isBack = await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)
  // A handshake that is left from earlier attempts counts as hanging by now, so a second attempt restarts it.
  return isBack || (P.isConnecting() && (await attemptReconnect(MANUAL_RECONNECT_TIMEOUT)))
}

/** Reconnects at the user's request, or when the network is back. */
export async function manualReconnect(): Promise<boolean> {
  if (globalThis.navigator?.onLine === false && !isServerLocal()) return false
  // The current attempt may have started before the server was up, so make another one if it fails.
  if (connectionPhase.value !== 'online') return (await current) || tryAgain()
  if (await isAlive()) return true
  socketConnection.stop()
  await reconnect()
  return connectionPhase.value === 'online'
}
/** Closes the socket and resumes the session on a new one. */
export async function resetWS(): Promise<void> {
  socketConnection.stop()
  if (!(await manualReconnect())) throw new LocatedError('Connection/resetWS', 'The session was not resumed.')
}
/** Whether the server responds at all, even with an error. */
async function isAlive() {
  const askedAt = performance.now()
  const ask = () => P.AccountPing(requester.value ?? new P.Auth.Requester())
  await withDeadline(ask, MANUAL_RECONNECT_TIMEOUT).catch(logWarning)
  return socketConnection.isConnected && P.lastReceivedAt() >= askedAt
}

/** Checks the connection, after events that may have broken it unnoticed. */
export async function checkConnection(): Promise<void> {
  if (connectionPhase.value === 'retryingInBackground') await manualReconnect()
  else if (connectionPhase.value !== 'online') await reconnect()
  else await ping()
}
