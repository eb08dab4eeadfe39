import type * as P from '#protocol'
import type { calls } from '#protocol/table'
import type { Data, Mail } from '../data/data.ts'

export type CallName = keyof typeof calls
type Value<Type> = Type extends abstract new (...args: never[]) => infer T ? T : never
export type Input<N extends CallName> = Value<(typeof calls)[N]['Input']>
export type Output<N extends CallName> = Value<(typeof calls)[N]['Output']>

/** A signed-in caller, checked: the device and its token belong to the e-mail record, and so does the account. */
export interface Caller {
  accountId: number
  deviceId: number
  emailId: number
}

/** What a handler may use while it answers one call. It runs inside one transaction and keeps nothing afterwards. */
export interface Call {
  data: Data
  /** Who asks; refuses a call without valid credentials. */
  caller(): Caller
  /** Who spoke last on the connection, for the calls that don't say who asks. */
  connected?: Caller
  /** Makes a newcomer the caller of what the rest of this call does. */
  signIn(caller: Caller): void
  /** The server's time for all that this call changes. */
  now: P.Torvel.SecondClock
  /** Sends an event, after the reply, once to the newest boot stream of every connection that serves one of the accounts. */
  tell(accountIds: Iterable<number>, event: P.Aggregate.BootEvent): void
  mail(mail: Omit<Mail, 'sent'>): void
  /**
   * Ends the boot streams of a device that is no longer signed in, and closes their sockets: its other windows leave,
   * too. Whoever asks for it still says goodbye on theirs.
   */
  release(deviceId: number): void
  /** Who is connected right now, by account id. */
  isOnline(accountId: number): boolean
}

/** Handlers by call: each returns the reply or throws a refusal. */
export type Handlers<N extends CallName = CallName> = { [C in N]: (input: Input<C>, call: Call) => Output<C> }
