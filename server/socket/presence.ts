import * as P from '#protocol'
import { appearsOffline, presenceAudience } from '../people/visibility.ts'
import type { Data } from '../data/data.ts'
import type { Streams } from './streams.ts'

const { ProfileChange } = P.Account

/**
 * Tracks who is online. The accounts of an e-mail record are online while it has a boot stream and its client keeps
 * sending calls.
 */
export class Presence {
  private readonly lastSign = new Map<number, number>()
  private readonly watch: NodeJS.Timeout

  constructor(
    private readonly data: Data,
    private readonly streams: Streams,
    patience: number,
  ) {
    const leave = () => {
      const oldest = Date.now() - patience
      for (const [emailId, time] of this.lastSign) if (time < oldest) this.left(emailId)
    }
    this.watch = setInterval(leave, patience / 4).unref()
  }

  isOnline(accountId: number) {
    return this.lastSign.has(this.streams.ownerOf(accountId) ?? 0)
  }
  signOfLife(emailId: number) {
    if (!this.streams.of(emailId).length) return
    const isNew = !this.lastSign.has(emailId)
    this.lastSign.set(emailId, Date.now())
    if (isNew) this.tell(emailId, true)
  }
  /** Called after a stream has ended. If it was the last one of the e-mail record, the accounts go offline. */
  check(emailId: number) {
    if (!this.streams.of(emailId).length) this.left(emailId)
  }
  stop() {
    clearInterval(this.watch)
    this.lastSign.clear()
  }

  private left(emailId: number) {
    if (this.lastSign.delete(emailId)) this.tell(emailId, false)
  }
  private tell(emailId: number, online: boolean) {
    const own = [...(this.data.emails.get(emailId)?.accountIds ?? [])]
    for (const accountId of own) {
      const account = this.data.accounts.get(accountId.value)!
      if (appearsOffline(account)) continue
      const others = presenceAudience(this.data, account)
      for (const { value } of own) others.delete(value)
      const created = new P.Torvel.SecondClock(BigInt(Math.floor(Date.now() / 1000)))
      const tellOthers = (change: P.Account.ProfileChange) => {
        const event = new P.Account.ProfileEvent({ accountId, change, initiator: accountId, created })
        this.streams.tell(others, P.Aggregate.BootEvent.Profile(event))
      }
      const lastSeen = account.profile?.lastSeen
      if (!online && lastSeen) tellOthers(ProfileChange.LastSeen(lastSeen))
      tellOthers(ProfileChange.Online(new P.TorvelRuntime.TorvelBool(online)))
    }
  }
}
