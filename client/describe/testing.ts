import { createPinia, setActivePinia } from 'pinia'
import { expect } from 'vitest'
import * as P from '#protocol'
import { useAuthStore } from '../session/auth.ts'
import { useAccountStore } from '../stores/account.ts'
import { useGroupStore } from '../stores/group.ts'
import { requesterOf } from '../testing.ts'
import type { DescribedRoute, EventDescription } from './description.ts'

export const name = (text: string) => new P.Common.Name(text)
export const valueId = (id: number) => new P.Data.ValueId(id)
export const { Insert, Remove } = P.Common.EntryChange
export const { Active, Inactive } = P.Common.State
export const { Private, Public } = P.Common.Visibility

/** Fills the stores: signed-in account Ada (1), profile Ben (2), and group Makers (5) with the role Guide (3). */
export function fillTestStores() {
  setActivePinia(createPinia())
  const ada = new P.Id.AccountId(1)
  const accounts = useAccountStore()
  useAuthStore().requester = requesterOf(ada.value)
  const profile = (text: string) => new P.Account.Profile({ name: name(text) })
  const groupLists = new P.Account.GroupLists([
    [new P.Id.GroupListId(1), new P.Account.GroupList({ name: name('Clubs') })],
    [new P.Id.GroupListId(2), new P.Account.GroupList()],
  ])
  const account = accounts.setAccount(
    new P.Account.Account({
      id: ada,
      profile: profile('Ada'),
      groupLists,
      groupListIdList: new P.Id.GroupListIdList(),
    }),
    null,
  )
  accounts.setProfile(2, profile('Ben'))
  const groups = useGroupStore()
  const group = groups.setGroup(
    new P.Group.Group({
      id: new P.Id.GroupId(5),
      profile: new P.Group.Profile({ name: name('Makers') }),
      roles: new P.Group.Roles([[new P.Id.RoleId(3), new P.Group.Role({ name: name('Guide') })]]),
    }),
  )
  // Simulate a server that knows no other profiles.
  const requestProfile = async (id: Parameters<typeof accounts.getProfile>[0]) => accounts.getProfile(id)
  Object.assign(accounts, { requestProfile })
  Object.assign(groups, { requestGroupProfile: async (id: P.Id.GroupId) => groups.getGroupProfile(id) })
  return { account, group }
}

/** A change with its expected heading, body and route. */
export type Case<Change> = [change: Change, heading: string, body: string, route?: DescribedRoute]

export async function expectDescriptions<Change>(
  describe: (change: Change) => EventDescription | Promise<EventDescription>,
  cases: Case<Change>[],
) {
  const descriptions = await Promise.all(cases.map(([change]) => describe(change)))
  expect(descriptions).toEqual(cases.map(([, heading, body, route]) => ({ heading, body, ...(route && { route }) })))
}
