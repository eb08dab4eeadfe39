import type * as P from '#protocol'
import type { calls } from '#protocol/table'
import type { Data, Mail } from '../data/data.ts'

export type CallName = keyof typeof calls
type Value<Type> = Type extends abstract new (...args: never[]) => infer T ? T : never
export type Input<N extends CallName> = Value<(typeof calls)[N]['Input']>
export type Output<N extends CallName> = Value<(typeof calls)[N]['Output']>

/** A signed-in caller. The device, its token and the account are known to belong to the e-mail record. */
export interface Caller {
  accountId: number
  deviceId: number
  emailId: number
}

/** The context in which a handler processes one call. It is valid only during the call's transaction. */
export interface Call {
  data: Data
  /** Returns the caller. Throws a refusal if the call has no valid credentials. */
  caller(): Caller
  /** The caller of the connection's last call with credentials, for calls that have none. */
  lastCaller?: Caller
  /** Sets the caller for the rest of this call, for example after a sign-up. */
  setCaller(caller: Caller): void
  /** The server's time, for everything that this call changes. */
  now: P.Torvel.SecondClock
  /**
   * Sends an event after the response. Each connection that serves one of the accounts gets it once, on its newest boot
   * stream.
   */
  sendEvent(accountIds: Iterable<number>, event: P.Aggregate.BootEvent): void
  mail(mail: Omit<Mail, 'sent'>): void
  /**
   * Ends the boot streams of a device that is no longer signed in, and closes their sockets, so that its other windows
   * sign out too. The caller's own socket stays open for the response.
   */
  disconnectDevice(deviceId: number): void
  /** Returns whether an account is online. */
  isOnline(accountId: number): boolean
}

/** Handlers by call: each returns the response or throws a refusal. */
export type Handlers<N extends CallName = CallName> = { [C in N]: (input: Input<C>, call: Call) => Output<C> }
