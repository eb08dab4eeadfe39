import type { CallName } from '../calls/handler.ts'
import type { Refusal } from '../refusal.ts'

/** Faults that a test can cause in one reply. The changes of the call are stored anyway, unless it is refused. */
export interface ReplyFault {
  /** Delay of the reply and its events, in milliseconds. */
  delay?: number
  drop?: boolean
  refuse?: Refusal
  /** Whether the socket is closed instead of sending the reply. */
  close?: boolean
}

/** Faults that tests can cause. They take effect as soon as they are set. */
export interface Faults {
  reply?(call: CallName): ReplyFault | undefined
  refuseConnections?: boolean
  repeatEvents?: boolean
}
