import type { CallName } from '../calls/handler.ts'
import type { Refusal } from '../refusal.ts'

/** What a test may let go wrong with one reply. What the call changed is kept, unless it is refused. */
export interface ReplyFault {
  /** Milliseconds until the reply and its events leave. */
  delay?: number
  drop?: boolean
  refuse?: Refusal
  /** Closes the socket in place of the reply. */
  close?: boolean
}

/** Switches for tests: they work from the moment they are set. */
export interface Faults {
  reply?(call: CallName): ReplyFault | undefined
  refuseConnections?: boolean
  repeatEvents?: boolean
}
