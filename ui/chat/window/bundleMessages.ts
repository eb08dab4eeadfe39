import type { ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { PendingMessage } from '#client/model/chat/pending.ts'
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
 * The last run of a day keeps its name whatever is written into it: there the composer is, with what is being typed.
 * Every other run is named after its first message, so that it stays as it is while others come and go around it.
 */
export function runKey({ messagesByAuthor }: MessagesByDate, index: number) {
  const { author, messages } = messagesByAuthor[index]!
  return index === messagesByAuthor.length - 1 ? `${author}_0` : `${author}_${messageKey(messages[0]!)}`
}

export const messageKey = (message: ChatMessageBase) =>
  message instanceof PendingMessage ? `pending_${message.identifier}` : `message_${(message as Message).id}`
