import { toRaw } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { PendingMessage } from '#client/model/chat/pending.ts'
import { isSameDay } from '#client/util/dates.ts'

/** Run of consecutive messages by one author on one day. */
export interface MessagesByAuthor {
  /** Assigned by `reuseRuns`. */
  key: number
  author: number
  messages: ChatMessageBase[]
  /** Whether this run contains the composer. */
  isLast?: boolean
  /** Whether the composer is in use. */
  composing?: boolean
  /** Whether the composer directly follows messages by the same author. */
  continues?: boolean
}
export interface MessagesByDate {
  date: Date
  /** Short local date. */
  key: string
  messagesByAuthor: MessagesByAuthor[]
}

export interface BundleInput {
  messages: readonly ChatMessageBase[]
  /** Account ID of the user who writes in the composer; null if the list has no composer. */
  writer: number | null
  now: Date
}

const newDay = (date: Date): MessagesByDate => ({ date, key: date.toLocaleDateString(), messagesByAuthor: [] })
const newRun = (author: number): MessagesByAuthor => ({ key: 0, author, messages: [] })
/** Whether a day is in the past. It may also be in the future, if the local clock is behind the server's. */
const isPastDay = ({ date }: MessagesByDate, now: Date) => date < now && !isSameDay(date, now)

/**
 * Groups messages into days, and each day's messages into runs by author. Adds an empty day for the composer if needed.
 */
export function bundleMessages({ messages, writer, now }: BundleInput): MessagesByDate[] {
  const days: MessagesByDate[] = []
  let run: MessagesByAuthor | undefined
  let previous: Date | undefined
  // Read from the raw objects: author and time never change, and tracking them for thousands of messages would be slow.
  const timeOf = (message: ChatMessageBase) => toRaw(message).created.getTime()
  for (const message of messages.toSorted((a, b) => timeOf(a) - timeOf(b))) {
    const { accountId, created } = toRaw(message)
    if (!previous || !isSameDay(previous, created)) {
      days.push(newDay(created))
      run = undefined
    }
    if (run?.author !== accountId) {
      run = newRun(accountId)
      days.at(-1)!.messagesByAuthor.push(run)
    }
    run.messages.push(message)
    previous = created
  }

  const last = days.at(-1)
  if (writer !== null && run?.author !== writer && (!last || isPastDay(last, now))) days.push(newDay(now))
  return days
}

/** Returns the composer's run, as if the composer were the next message of the newest day. */
export const composerRun = (days: readonly MessagesByDate[], writer: number, composing: boolean): MessagesByAuthor => ({
  ...newRun(writer),
  isLast: true,
  composing,
  continues: days.at(-1)?.messagesByAuthor.at(-1)?.author === writer,
})

/**
 * Adds the composer to the days: to the last run if it's by the same author and the composer is in use, otherwise as a
 * run of its own at the end of the newest day, or of today if that's later.
 */
export function withComposer(
  days: readonly MessagesByDate[],
  composer: MessagesByAuthor | null,
  now: Date,
): MessagesByDate[] {
  const newest = days.at(-1)
  if (!newest || !composer) return [...days]
  const runs = [...newest.messagesByAuthor]
  const own = composer.composing && composer.continues && runs.pop()
  if (!own && isPastDay(newest, now)) return [...days, { ...newDay(now), messagesByAuthor: [composer] }]
  return days.with(-1, { ...newest, messagesByAuthor: [...runs, { ...composer, ...own }] })
}

/**
 * Reuses unchanged runs, so that only changed ones are rendered again. A run that shares a message with a previous run
 * gets its key, so that open editors and selections in it survive when messages are added above or below. When runs
 * merge or split, the key stays with the message whose ID is `edited`, so that its editor isn't recreated.
 */
export function reuseRuns(
  days: MessagesByDate[],
  before: readonly MessagesByDate[] = [],
  edited: number | null = null,
): MessagesByDate[] {
  const runs = before.flatMap(({ messagesByAuthor }) => messagesByAuthor)
  const known = new Map(runs.flatMap(run => partsOf(run).map(part => [part, run] as const)))
  const editedPart = `message_${edited}`
  const withEditor = known.get(editedPart)
  const reused = new Set(withEditor && [withEditor])
  let highest = Math.max(0, ...runs.map(({ key }) => key))
  function runBefore(parts: string[]) {
    if (withEditor && parts.includes(editedPart)) return withEditor
    return known.get(parts.find(part => known.has(part) && !reused.has(known.get(part)!)) ?? '')
  }
  function reuse(run: MessagesByAuthor) {
    const old = runBefore(partsOf(run))
    if (!old) return { ...run, key: ++highest }
    reused.add(old)
    return isSameRun(old, run) ? old : { ...run, key: old.key }
  }
  return days.map(day => ({ ...day, messagesByAuthor: day.messagesByAuthor.map(reuse) }))
}
const partsOf = ({ messages }: MessagesByAuthor) => messages.map(message => messageKey(toRaw(message)))
const isSameRun = (a: MessagesByAuthor, b: MessagesByAuthor) =>
  a.author === b.author && isSameList(a.messages, b.messages)
const isSameList = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((item, at) => item === b[at])

/** Number of message IDs in a slice. */
const SLICE_SIZE = 10
export interface Slice {
  key: number
  messages: ChatMessageBase[]
}
/**
 * Splits a run into slices, which are rendered as units. They are divided at fixed IDs, so that a slice stays the same,
 * and isn't rendered again, when messages are added before or after it.
 */
export function slicesOf(messages: readonly ChatMessageBase[], before: readonly Slice[] = []): Slice[] {
  const slices: Slice[] = []
  let last: Slice | undefined
  for (const message of messages) {
    const at = message instanceof Message ? Math.floor(toRaw(message).id / SLICE_SIZE) : 0
    const key = Math.max(at, last?.key ?? 0)
    if (key !== last?.key) slices.push((last = { key, messages: [] }))
    last.messages.push(message)
  }
  const known = new Map(before.map(slice => [slice.key, slice]))
  return slices.map(slice => {
    const old = known.get(slice.key)
    return old && isSameList(old.messages, slice.messages) ? old : slice
  })
}

export const messageKey = (message: ChatMessageBase) =>
  message instanceof PendingMessage ? `pending_${message.identifier}` : `message_${(message as Message).id}`
