import type * as P from '#protocol'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { DescribedRoute, EventDescription } from './description.ts'
import type { HeadingKey } from './headings.ts'

/** Phrases begin with a capital unless told otherwise. */
interface PhraseOptions {
  capitalize?: boolean
}
export const namedEntityPhrase: (name: string | null | undefined, term: string, options?: PhraseOptions) => string =
  unbuilt
export const entityPhrase: (
  model: { name: string } | null | undefined,
  term: string,
  options?: PhraseOptions,
) => string = unbuilt

type Describe<V> = (heading: HeadingKey, subject: string, value: V, route?: DescribedRoute) => EventDescription
export const describeCreatorChange: Describe<P.Auth.Creator> = unbuilt
export const describeStateChange: Describe<P.Common.State> = unbuilt
export const describeVisibilityChange: Describe<P.Common.Visibility> = unbuilt
export const describePlayerCountChange: Describe<P.Variant.PlayerCount> = unbuilt

export const describeProfileFieldChange: (
  heading: HeadingKey,
  field: string,
  accountId: AnyId,
  route?: DescribedRoute,
  value?: string,
) => Promise<EventDescription> = unbuilt
export const describeGroupProfileFieldChange: (
  heading: HeadingKey,
  groupId: AnyId,
  field: string,
  route?: DescribedRoute,
  value?: string,
) => Promise<EventDescription> = unbuilt

export const describeAddedOrRemoved: (
  added: HeadingKey,
  removed: HeadingKey,
  change: P.Common.EntryChange,
  term: string,
  owner?: Owner | null,
  routes?: { accountName: string; groupName: string; params?: Record<string, string> },
  options?: { termIsPlural?: boolean },
) => Promise<EventDescription> = unbuilt

export const attachmentAddedText = (subject: string, owner: string) =>
  `${subject} was added as an attachment to ${owner}.`
export const attachmentRemovedText = (subject: string, owner: string) =>
  `${subject} was removed as an attachment from ${owner}.`
