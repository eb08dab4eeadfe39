import type * as P from '#protocol'
import type { Caller } from './calls/handler.ts'
import type { Data } from './data/data.ts'
import { refuse } from './refusal.ts'
import { hashToken, equalInConstantTime } from './secrets.ts'

/** Throws a refusal unless the device, its token and the account all belong to the e-mail record. */
export function checkRequester(
  data: Data,
  { accountId, deviceId, emailId, token }: Caller & { token: string },
): Caller {
  const email = data.emails.get(emailId)
  const device = data.devices.get(deviceId)
  const known =
    email?.state?.IsOfKind('Active') &&
    device?.state?.IsOfKind('Active') &&
    device.emailId?.value === emailId &&
    equalInConstantTime(data.deviceTokens.get(deviceId), hashToken(token)) &&
    data.accounts.get(accountId)?.emailId?.value === emailId
  if (!known) throw refuse.unauthenticated('Not signed in')
  return { accountId, deviceId, emailId }
}

export function findCaller(data: Data, requester?: P.Auth.Requester) {
  const { accountId, deviceId, emailId } = requester?.identity ?? {}
  if (!accountId || !deviceId || !emailId || !requester?.token) throw refuse.unauthenticated('Not signed in')
  return checkRequester(data, {
    accountId: accountId.value,
    deviceId: deviceId.value,
    emailId: emailId.value,
    token: requester.token.value,
  })
}
