import { useAccountStore } from '../stores/account.ts'
import { useCommerceStore } from '../stores/commerce.ts'
import { useExperienceStore } from '../stores/experience.ts'
import { useGroupStore } from '../stores/group.ts'
import { useReactablesStore } from '../stores/reactables.ts'
import type { AnyId } from '../util/ids.ts'
import { capitalize as capitalized } from '../util/text.ts'

interface Options {
  capitalize?: boolean
}
type Named = { name: string } | null
/** Returns the name for an ID, or a phrase such as "an unknown group". `capitalize` affects phrases only. */
type Resolver = (id?: AnyId | null, options?: Options) => Promise<string>

export function unknownPhrase(term: string, { capitalize = false }: Options = {}) {
  const phrase = `an unknown ${term}`
  return capitalize ? capitalized(phrase) : phrase
}

const resolver =
  (term: string, find: (id: AnyId) => Named | Promise<Named>): Resolver =>
  async (id, options) =>
    (id == null ? null : await find(id))?.name ?? unknownPhrase(term, options)

/** Names of accounts and groups are requested from the server if necessary. Other names come from the stores only. */
export const resolveAccountName = resolver('account', id => useAccountStore().requestProfile(id))
export const resolveGroupName = resolver('group', id => useGroupStore().requestGroupProfile(id))
export const resolveCatalogName = resolver('catalog', id => useCommerceStore().getCatalog(id))
export const resolveCreationName = resolver('creation', id => useExperienceStore().getExperience(id))
export const resolveCreationListName = resolver('creation list', id => useExperienceStore().getExperienceList(id))
export const resolveEmojiName = resolver('emoji', id => useReactablesStore().getEmoji(id))
export const resolvePlayName = resolver('play', () => null)
export const resolveReactablesName = resolver('reactables', id => useReactablesStore().getReactables(id))
export const resolveWalletName = resolver('wallet', id => useCommerceStore().getWallet(id))

/** Names a product after the experience that it sells. */
export const resolveProductName: Resolver = async (id, options) => {
  const experienceId = id == null ? null : useCommerceStore().getProduct(id)?.experienceId
  const experience = experienceId == null ? null : useExperienceStore().getExperience(experienceId)
  if (!experience) return unknownPhrase('product', options)
  return `${options?.capitalize ? 'The' : 'the'} product listing for ${experience.name}`
}
