import type { CallName } from '../calls/handler.ts'
import type { Refusal } from '../refusal.ts'

/** Faults that a test can cause in one response. The changes of the call are stored anyway, unless it is refused. */
export interface ResponseFault {
  /** Delay of the response and its events, in milliseconds. */
  delay?: number
  drop?: boolean
  refuse?: Refusal
  /** Whether the socket is closed instead of sending the response. */
  close?: boolean
}

/** Faults that tests can cause. They take effect as soon as they are set. */
export interface Faults {
  response?(call: CallName): ResponseFault | undefined
  refuseConnections?: boolean
  repeatEvents?: boolean
}
