import type * as P from '#protocol'
import type { Account } from '../model/account/account.ts'
import { isGroup, type Owner } from '../model/owner.ts'
import { useAccountStore } from '../stores/account.ts'
import { useGroupStore } from '../stores/group.ts'
import type { AnyId } from '../util/ids.ts'
import { capitalize as capitalized, withIndefiniteArticle } from '../util/text.ts'
import { type DescribedRoute, describe, type EventDescription } from './description.ts'
import type { HeadingKey } from './headings.ts'
import { resolveAccountName, resolveGroupName, unknownPhrase } from './names.ts'
import { creatingEntityRoute } from './routes.ts'

interface PhraseOptions {
  /** Whether the phrase starts with a capital letter. Defaults to true. */
  capitalize?: boolean
}
export function namedEntityPhrase(
  name: string | null | undefined,
  term: string,
  { capitalize = true }: PhraseOptions = {},
): string {
  const phrase = name ? `the "${name}" ${term}` : unknownPhrase(term)
  return capitalize ? capitalized(phrase) : phrase
}
export const entityPhrase = (
  model: { name: string } | null | undefined,
  term: string,
  options?: PhraseOptions,
): string => namedEntityPhrase(model?.name, term, options)

type Describe<V> = (heading: HeadingKey, subject: string, value: V, route?: DescribedRoute) => EventDescription

export const describeCreatorChange: Describe<P.Auth.Creator> = (heading, subject, creator, route) => {
  const profile = creator.Match<{ name: string } | null>({
    AccountId: id => useAccountStore().getProfile(id),
    GroupId: id => useGroupStore().getGroupProfile(id),
  })
  return describe(heading, `${profile?.name ?? 'An unknown profile'} is now the creator of ${subject}.`, route)
}

const STATES = { Active: 'restored', Inactive: 'deleted' }
export const describeStateChange: Describe<P.Common.State> = (heading, subject, state, route) =>
  describe(heading, `${subject} was ${STATES[state.is]}.`, route)

export const VISIBILITIES = { Private: 'private', Public: 'public' }
export const describeVisibilityChange: Describe<P.Common.Visibility> = (heading, subject, visibility, route) =>
  describe(heading, `${subject} had its visibility changed to ${VISIBILITIES[visibility.is]}.`, route)

/** Returns the end of a sentence about a changed range, such as " to 2-6". Empty if the range has no bounds. */
export function toRange({ min, max }: { min?: { value: number }; max?: { value: number } }) {
  if (min && max) return ` to ${min.value}-${max.value}`
  if (min) return ` to ${min.value} and up`
  return max ? ` to ${max.value} and under` : ''
}
export const describePlayerCountChange: Describe<P.Variant.PlayerCount> = (heading, subject, playerCount, route) => {
  const count = playerCount.Match({
    Any: () => ' to any',
    Exact: ({ value }) => ` to ${value}`,
    Range: toRange,
  })
  return describe(heading, `${subject} had its player count changed${count}.`, route)
}

/** Names of the profile fields of accounts and groups. */
export const PROFILE_FIELDS = {
  Cover: 'cover photo',
  CoverColor: 'accent color',
  Description: 'description',
  LastSeen: '"last seen"',
  Links: 'links',
  Listings: 'listings',
  Name: 'name',
  Picture: 'profile picture',
  StatusMessage: 'status message',
}

const fieldChange = (owner: string, field: string, value?: string) =>
  `${owner}'s ${field} has been changed${value ? ` to ${value}` : ''}.`

export const profilePhrase = async (accountId: AnyId) =>
  useAccountStore().isMyActiveAccount(accountId) ? 'Your profile' : resolveAccountName(accountId, { capitalize: true })

const READER_PRONOUNS = { You: 'You', you: 'you', Your: 'Your', your: 'your', have: 'have' }

/** Returns the pronouns for the active account, or the name in their place for another account of the user. */
export async function pronounsFor(account: Account | null): Promise<typeof READER_PRONOUNS> {
  if (!account || useAccountStore().isMyActiveAccount(account.id)) return READER_PRONOUNS
  const name = await resolveAccountName(account.id)
  const its = `${name}'s`
  return { You: name, you: name, Your: its, your: its, have: 'has' }
}

export async function describeProfileFieldChange(
  heading: HeadingKey,
  field: string,
  accountId: AnyId,
  route?: DescribedRoute,
  value?: string,
): Promise<EventDescription> {
  return describe(heading, fieldChange(await profilePhrase(accountId), field, value), route)
}
export async function describeGroupProfileFieldChange(
  heading: HeadingKey,
  groupId: AnyId,
  field: string,
  route?: DescribedRoute,
  value?: string,
): Promise<EventDescription> {
  return describe(heading, fieldChange(await resolveGroupName(groupId, { capitalize: true }), field, value), route)
}

export async function describeAddedOrRemoved(
  added: HeadingKey,
  removed: HeadingKey,
  change: P.Common.EntryChange,
  term: string,
  owner?: Owner | null,
  routes?: { accountName: string; groupName: string; params?: Record<string, string> },
  { termIsPlural = false }: { termIsPlural?: boolean } = {},
): Promise<EventDescription> {
  const subject = termIsPlural ? `${term} were` : `${withIndefiniteArticle(term)} was`
  const group = isGroup(owner) ? await resolveGroupName(owner.id) : null
  if (change.IsOfKind('Remove'))
    return describe(removed, `${subject} removed${group === null ? '' : ` from ${group}`}.`)
  const route = routes && creatingEntityRoute(owner, routes.accountName, routes.groupName, routes.params)
  return describe(added, `${subject} added${group === null ? '' : ` to ${group}`}.`, route)
}

export const attachmentAddedText = (subject: string, owner: string) =>
  `${subject} was added as an attachment to ${owner}.`
export const attachmentRemovedText = (subject: string, owner: string) =>
  `${subject} was removed as an attachment from ${owner}.`
