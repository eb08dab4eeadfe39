import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import type { EventDescription } from './description.ts'

/** The phrase names what the attachment belongs to. */
export const describeAttachmentsChange: (
  change: P.Attachment.AttachmentsChange,
  ownerPhrase: string,
) => Promise<EventDescription> = unbuilt
