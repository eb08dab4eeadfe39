import { toRaw } from 'vue'
import { type ChatMessageBase, Message } from '#client/model/chat/message.ts'
import { PendingMessage } from '#client/model/chat/pending.ts'
import { isSameDay } from '#client/util/dates.ts'

/** Messages in a row by one author on one day. */
export interface MessagesByAuthor {
  /** Given by `keepRuns`. */
  key: number
  author: number
  messages: ChatMessageBase[]
  /** Only on the run of the composer. */
  isLast?: boolean
  /** Whether that composer is in use. */
  composing?: boolean
  /** Whether the composer goes on where its author's messages end. */
  continues?: boolean
}
export interface MessagesByDate {
  date: Date
  /** The day as a short local date. */
  key: string
  messagesByAuthor: MessagesByAuthor[]
}

export interface BundleInput {
  messages: readonly ChatMessageBase[]
  /** Who writes below the messages; null where nobody does. */
  writer: number | null
  now: Date
}

const newDay = (date: Date): MessagesByDate => ({ date, key: date.toLocaleDateString(), messagesByAuthor: [] })
const newRun = (author: number): MessagesByAuthor => ({ key: 0, author, messages: [] })
/** The clock here may be behind the server's. */
const isOver = ({ date }: MessagesByDate, now: Date) => date < now && !isSameDay(date, now)

/** Days, and in each of them the runs of its authors. A day without any has only begun for who writes the next message. */
export function bundleMessages({ messages, writer, now }: BundleInput): MessagesByDate[] {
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
      run = newRun(accountId)
      days.at(-1)!.messagesByAuthor.push(run)
    }
    run.messages.push(message)
    previous = created
  }

  const last = days.at(-1)
  if (writer !== null && run?.author !== writer && (!last || isOver(last, now))) days.push(newDay(now))
  return days
}

/** The composer, as if it were the next message of the newest day. */
export const composerRun = (days: readonly MessagesByDate[], writer: number, composing: boolean): MessagesByAuthor => ({
  ...newRun(writer),
  isLast: true,
  composing,
  continues: days.at(-1)?.messagesByAuthor.at(-1)?.author === writer,
})

/** The days with the composer in today's, or in the last run if that is its author's and the composer is in use. */
export function withComposer(
  days: readonly MessagesByDate[],
  composer: MessagesByAuthor | null,
  now: Date,
): MessagesByDate[] {
  const newest = days.at(-1)
  if (!newest || !composer) return [...days]
  const runs = [...newest.messagesByAuthor]
  const own = composer.composing && composer.continues && runs.pop()
  if (!own && isOver(newest, now)) return [...days, { ...newDay(now), messagesByAuthor: [composer] }]
  return days.with(-1, { ...newest, messagesByAuthor: [...runs, { ...composer, ...own }] })
}

/**
 * Draws anew only what is new. A run that is as it was before is kept, and one that shares a message with a run
 * before keeps its key: what is opened or selected in it stays so, whether messages come in above or below. Where runs
 * join or part, the key goes with the message of the id `edited`, so that its editor stays the same.
 */
export function keepRuns(
  days: MessagesByDate[],
  before: readonly MessagesByDate[] = [],
  edited: number | null = null,
): MessagesByDate[] {
  const runs = before.flatMap(({ messagesByAuthor }) => messagesByAuthor)
  const known = new Map(runs.flatMap(run => partsOf(run).map(part => [part, run] as const)))
  const editedPart = `message_${edited}`
  const withEditor = known.get(editedPart)
  const kept = new Set(withEditor && [withEditor])
  let highest = Math.max(0, ...runs.map(({ key }) => key))
  function runBefore(parts: string[]) {
    if (withEditor && parts.includes(editedPart)) return withEditor
    return known.get(parts.find(part => known.has(part) && !kept.has(known.get(part)!)) ?? '')
  }
  function keep(run: MessagesByAuthor) {
    const old = runBefore(partsOf(run))
    if (!old) return { ...run, key: ++highest }
    kept.add(old)
    return isSameRun(old, run) ? old : { ...run, key: old.key }
  }
  return days.map(day => ({ ...day, messagesByAuthor: day.messagesByAuthor.map(keep) }))
}
const partsOf = ({ messages }: MessagesByAuthor) => messages.map(message => messageKey(toRaw(message)))
const isSameRun = (a: MessagesByAuthor, b: MessagesByAuthor) =>
  a.author === b.author && isSameList(a.messages, b.messages)
const isSameList = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((item, at) => item === b[at])

/** How many messages of a run are drawn together. */
const SLICE_SIZE = 10
export interface Slice {
  key: number
  messages: ChatMessageBase[]
}
/**
 * The parts of a run. Their borders are ids, so that each stays as it is while others come before and after it, and is
 * not drawn anew.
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
