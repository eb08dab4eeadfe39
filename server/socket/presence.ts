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
  private readonly lastActive = new Map<number, number>()
  private readonly watch: NodeJS.Timeout

  constructor(
    private readonly data: Data,
    private readonly streams: Streams,
    timeout: number,
  ) {
    const removeInactive = () => {
      const oldest = Date.now() - timeout
      for (const [emailId, time] of this.lastActive) if (time < oldest) this.goOffline(emailId)
    }
    this.watch = setInterval(removeInactive, timeout / 4).unref()
  }

  isOnline(accountId: number) {
    return this.lastActive.has(this.streams.ownerOf(accountId) ?? 0)
  }
  markActive(emailId: number) {
    if (!this.streams.of(emailId).length) return
    const isNew = !this.lastActive.has(emailId)
    this.lastActive.set(emailId, Date.now())
    if (isNew) this.sendPresence(emailId, true)
  }
  /** Called after a stream has ended. If it was the last one of the e-mail record, the accounts go offline. */
  check(emailId: number) {
    if (!this.streams.of(emailId).length) this.goOffline(emailId)
  }
  stop() {
    clearInterval(this.watch)
    this.lastActive.clear()
  }

  private goOffline(emailId: number) {
    if (this.lastActive.delete(emailId)) this.sendPresence(emailId, false)
  }
  private sendPresence(emailId: number, online: boolean) {
    const own = [...(this.data.emails.get(emailId)?.accountIds ?? [])]
    for (const accountId of own) {
      const account = this.data.accounts.get(accountId.value)!
      if (appearsOffline(account)) continue
      const others = presenceAudience(this.data, account)
      for (const { value } of own) others.delete(value)
      const created = new P.Torvel.SecondClock(BigInt(Math.floor(Date.now() / 1000)))
      const sendToOthers = (change: P.Account.ProfileChange) => {
        const event = new P.Account.ProfileEvent({ accountId, change, initiator: accountId, created })
        this.streams.sendEvent(others, P.Aggregate.BootEvent.Profile(event))
      }
      const lastSeen = account.profile?.lastSeen
      if (!online && lastSeen) sendToOthers(ProfileChange.LastSeen(lastSeen))
      sendToOthers(ProfileChange.Online(new P.TorvelRuntime.TorvelBool(online)))
    }
  }
}
