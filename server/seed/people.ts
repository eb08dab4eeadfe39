import { createHash } from 'node:crypto'
import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'
import { addAccount, addEmail } from '../people/people.ts'
import { slowHashNow } from '../secrets.ts'
import { callContext, timeOf } from './callContext.ts'
import { addPicture, landscape, portrait } from './pictures.ts'
import { PASSWORD, type PersonName, people } from './story/people.ts'

const BEGINNING = '120 09:00'

/** Gives access to the seeded accounts: their IDs, and contexts for calls that they make at any time. */
export interface SeededAccounts {
  idOf(name: PersonName): P.Id.AccountId
  callAs(name: PersonName, when: string): Call
  /** Call context of the system account, which owns the built-in content. Nobody signs in with this account. */
  systemCall: Call
}

export const byAccount = (call: Call) => P.Auth.Creator.AccountId(new P.Id.AccountId(call.caller().accountId))

export const colorOf = ([red, green, blue]: readonly [number, number, number]) =>
  new P.Rgb.Color(new P.Rgb.Red(red), new P.Rgb.Green(green), new P.Rgb.Blue(blue))

export function addPeople(data: Data): SeededAccounts {
  const created = new P.Torvel.SecondClock(BigInt(timeOf(BEGINNING)))
  const digest = createHash('sha256').update(PASSWORD).digest('base64')

  function add(address: string, name: string, drawing: string, profile: Partial<P.Account.Profile>) {
    const email = addEmail(data, `${address}@mirevo.test`, created)
    const id = addAccount(data, email, created, { name: new P.Common.Name(name) }).id!
    const call = callContext(data, id.value, BEGINNING)
    const picture = addPicture(call, byAccount(call), 'Portrait', drawing)
    const account = data.accounts.get(id.value)!
    Object.assign(account.profile!, { picture, ...profile })
    data.accounts.put(id.value, account)
    return { id, email: email.id!, call }
  }

  const system = add('house', 'Mirevo', landscape(['#cfe4f3', '#fff3c9', '#8fb8cf', '#5b8fb0', '#2f5d86'], 400), {})
  const ids = new Map<string, P.Id.AccountId>()
  for (const [key, { name, about, color, looks, status }] of Object.entries(people)) {
    const { id, email } = add(key, name, portrait(looks), {
      coverColor: colorOf(color),
      description: new P.Common.Description(about),
      statusMessage: new P.Common.StatusMessage(status),
      lastSeen: new P.Torvel.SecondClock(BigInt(timeOf('0'))),
    })
    data.logins.put(email.value, { password: slowHashNow(digest) })
    ids.set(key, id)
  }
  const idOf = (name: PersonName) => ids.get(name)!
  return { idOf, callAs: (name, when) => callContext(data, idOf(name).value, when), systemCall: system.call }
}
