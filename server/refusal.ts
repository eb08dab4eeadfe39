import * as P from '#protocol'

/** Thrown to reject a call. The caller gets `error`, and all changes of the call are rolled back. */
export class Refusal extends Error {
  constructor(readonly error: P.Error.Error) {
    super('Refused')
  }
}

const refuseWith = (status: P.Error.Status) => (message: string) =>
  new Refusal(P.Error.Error.Call(new P.Error.Call({ status, message: new P.Error.Message(message) })))

/** Creates refusals: `throw refuse.notFound('No such group')`. */
export const refuse = {
  unauthenticated: refuseWith(P.Error.Status.Unauthenticated()),
  unauthorized: refuseWith(P.Error.Status.Unauthorized()),
  unimplemented: refuseWith(P.Error.Status.Unimplemented()),
  notFound: refuseWith(P.Error.Status.NotFound()),
  usage: refuseWith(P.Error.Status.Usage()),
  /** Creates a refusal with a message for the user. For all other refusals, the client shows only the status. */
  withUserMessage: (sentence: string) => new Refusal(P.Error.Error.Message(new P.Error.Message(sentence))),
}
