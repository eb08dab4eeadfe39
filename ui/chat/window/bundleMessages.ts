import type { ChatMessageBase } from '#client/model/chat/message.ts'
import { unbuilt } from '../../unbuilt.ts'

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
/** Days, the newest first, and in each of them the runs of its authors, the oldest first. */
export const bundleMessages: (input: BundleInput) => MessagesByDate[] = unbuilt

/**
 * Names a run by its place from the end of its day. The composer's run is always the last: what is being typed stays
 * alive while others write.
 */
export const runKey = ({ messagesByAuthor }: MessagesByDate, index: number) =>
  `${messagesByAuthor[index]!.author}_${messagesByAuthor.length - 1 - index}`
