import { toRaw } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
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
  let previous: Date | undefined
  // Author and time never change: following them for thousands of messages would cost more than all else here.
  const timeOf = (message: ChatMessageBase) => toRaw(message).created.getTime()
  for (const message of messages.toSorted((a, b) => timeOf(a) - timeOf(b))) {
    const { accountId, created } = toRaw(message)
    if (!previous || !isSameDay(previous, created)) {
      days.push(newDay(created))
      run = undefined
    }
    if (run?.author !== accountId) {
      run = { author: accountId, messages: [] }
      days.at(-1)!.messagesByAuthor.push(run)
    }
    run.messages.push(message)
    previous = created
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
 * Every other run is named after its last message, so that it stays as it is while older ones come in above it.
 */
export function runKey({ messagesByAuthor }: MessagesByDate, index: number) {
  const { author, messages } = messagesByAuthor[index]!
  return index === messagesByAuthor.length - 1 ? `${author}_0` : `${author}_${messageKey(messages.at(-1)!)}`
}

/** Keeps the runs that are as they were before: nothing is drawn again for them. */
export function keepUnchanged(days: MessagesByDate[], before: readonly MessagesByDate[] = []): MessagesByDate[] {
  const runs = before.flatMap(({ messagesByAuthor }) => messagesByAuthor)
  const known = new Map(runs.map(run => [run.messages[0], run]))
  const keep = (run: MessagesByAuthor) => {
    const old = known.get(run.messages[0])
    return old && isSameRun(old, run) ? old : run
  }
  return days.map(day => ({ ...day, messagesByAuthor: day.messagesByAuthor.map(keep) }))
}
const isSameRun = (a: MessagesByAuthor, b: MessagesByAuthor) =>
  a.author === b.author &&
  a.isLast === b.isLast &&
  a.composing === b.composing &&
  a.messages.length === b.messages.length &&
  a.messages.every((message, at) => message === b.messages[at])

/** How many messages of a long run are drawn, or left out, together. */
export const SLICE_SIZE = 50
export interface Slice {
  key: number
  messages: ChatMessageBase[]
}
/** The parts of a run. Their borders are ids, so that each stays as it is while others come before and after it. */
export function slicesOf(messages: readonly ChatMessageBase[]): Slice[] {
  const slices: Slice[] = []
  let last: Slice | undefined
  for (const message of messages) {
    const at = message instanceof Message ? Math.floor(toRaw(message).id / SLICE_SIZE) : 0
    const key = Math.max(at, last?.key ?? 0)
    if (key !== last?.key) slices.push((last = { key, messages: [] }))
    last.messages.push(message)
  }
  return slices
}

export const messageKey = (message: ChatMessageBase) =>
  message instanceof PendingMessage ? `pending_${message.identifier}` : `message_${(message as Message).id}`
