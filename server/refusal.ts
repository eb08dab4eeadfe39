import * as P from '#protocol'

/** Thrown by whoever answers a call; the caller gets `error`, and nothing that the call changed is kept. */
export class Refusal extends Error {
  constructor(readonly error: P.Error.Error) {
    super('Refused')
  }
}

const refuseWith = (status: P.Error.Status) => (message: string) =>
  new Refusal(P.Error.Error.Call(new P.Error.Call({ status, message: new P.Error.Message(message) })))

/** What a call is refused with: `throw refuse.notFound('No such group')`. */
export const refuse = {
  unauthenticated: refuseWith(P.Error.Status.Unauthenticated()),
  unauthorized: refuseWith(P.Error.Status.Unauthorized()),
  unimplemented: refuseWith(P.Error.Status.Unimplemented()),
  notFound: refuseWith(P.Error.Status.NotFound()),
  usage: refuseWith(P.Error.Status.Usage()),
  /** A sentence that a person must read; of all others the client shows only the status. */
  told: (sentence: string) => new Refusal(P.Error.Error.Message(new P.Error.Message(sentence))),
}
