import type { ChatMessageBase } from '#client/model/chat/message.ts'
import { isSameDay } from '#client/util/dates.ts'

/** Messages in a row by one author on one day. */
export interface MessagesByAuthor {
  author: number
  messages: ChatMessageBase[]
  /** Only on the run that carries the composer. */
  isLast?: boolean
  /** Whether that composer is in use. */
  composing?: boolean
}
export interface MessagesByDate {
  date: Date
  /** The day as a short local date. */
  key: string
  messagesByAuthor: MessagesByAuthor[]
}

export interface BundleInput {
  messages: readonly ChatMessageBase[]
  activeProfileId: number | null
  composing: boolean
  /** Where it is narrow, the composer is not part of the list. */
  isMobile: boolean
  now: Date
}

const newDay = (date: Date): MessagesByDate => ({ date, key: date.toLocaleDateString(), messagesByAuthor: [] })

/** Days, the newest first, and in each of them the runs of its authors, the oldest first. */
export function bundleMessages({ messages, activeProfileId, composing, isMobile, now }: BundleInput): MessagesByDate[] {
  const days: MessagesByDate[] = []
  let run: MessagesByAuthor | undefined
  let previous: ChatMessageBase | undefined
  for (const message of messages.toSorted((a, b) => a.created.getTime() - b.created.getTime())) {
    if (!previous?.wasCreatedSameDateAs(message)) {
      days.push(newDay(message.created))
      run = undefined
    }
    if (run?.author !== message.accountId) {
      run = { author: message.accountId, messages: [] }
      days.at(-1)!.messagesByAuthor.push(run)
    }
    run.messages.push(message)
    previous = message
  }

  if (composing && run && run.author === activeProfileId) Object.assign(run, { isLast: true, composing })
  else if (!isMobile && activeProfileId !== null) {
    const last = days.at(-1)
    if (!last || !isSameDay(last.date, now)) days.push(newDay(now))
    days.at(-1)!.messagesByAuthor.push({ author: activeProfileId, messages: [], isLast: true, composing })
  }
  return days.reverse()
}

/**
 * Names a run by its place from the end of its day. The composer's run is always the last: what is being typed stays
 * alive while others write.
 */
export const runKey = ({ messagesByAuthor }: MessagesByDate, index: number) =>
  `${messagesByAuthor[index]!.author}_${messagesByAuthor.length - 1 - index}`
