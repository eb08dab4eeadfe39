/** Helpers for tests. */
import * as P from '#protocol'
import type { QualifiedRequester } from './identity/requesterStorage.ts'

/** Returns the credentials of a signed-in user. */
export const requesterOf = (accountId = 1) =>
  new P.Auth.Requester({
    identity: new P.Auth.Identity({
      accountId: new P.Id.AccountId(accountId),
      deviceId: new P.Id.DeviceId(2),
      emailId: new P.Id.EmailId(3),
    }),
    token: new P.Auth.DeviceToken('secret'),
  }) as QualifiedRequester

/** Returns a text element with a single line. */
export const createTextElement = (line: string) => {
  const text = P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString(line))
  return new P.Display.Element({ kind: text })
}
