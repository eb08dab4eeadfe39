import { isAccount, isGroup, type Owner } from '../model/owner.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import type { DescribedRoute } from './description.ts'

export const groupRoute = (name: string, groupId: AnyId, params?: Record<string, string>): DescribedRoute => ({
  name,
  params: { group: String(idValue(groupId)), ...params },
})

/** Returns the route of the account page or of the group page, depending on the owner. */
export function creatingEntityRoute(
  owner: Owner | null | undefined,
  accountRouteName: string,
  groupRouteName: string,
  params?: Record<string, string>,
): DescribedRoute | undefined {
  if (isGroup(owner)) return groupRoute(groupRouteName, owner.id, params)
  if (isAccount(owner)) return { name: accountRouteName, params }
}

export const withMessageQuery = (route: DescribedRoute | undefined, messageId: number): DescribedRoute | undefined =>
  route && { ...route, query: { ...route.query, message: String(messageId) } }
