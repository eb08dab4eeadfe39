import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { requesterOf } from '#client/testing.ts'
import { mount } from '#ui/testing.ts'
import GroupsSection from './GroupsSection.vue'

const me = new P.Id.AccountId(1)
const page = { render: () => null }
const routes = [
  { name: 'group:groups', path: '/groups', component: page },
  { name: 'group:chat', path: '/groups/:group/chat', component: page },
]
const groupId = (id: number) => new P.Id.GroupId(id)

/**
 * Renders the section for groups 1 to 4, of which the last is in a list, and returns its texts. Only `known` groups are
 * loaded.
 */
async function show({ favorites = [] as number[], known = [1, 2, 3, 4], mine = [1, 2, 3, 4] } = {}) {
  const pinia = createPinia()
  setActivePinia(pinia)
  const preferences = (id: number) =>
    new P.Account.GroupPreferences({ favorite: new P.TorvelRuntime.TorvelBool(favorites.includes(id)) })
  const list = new P.Account.GroupList({ groupIdList: new P.Id.GroupIdList([groupId(4)]) })
  const listId = new P.Id.GroupListId(1)
  const account = new P.Account.Account({
    id: me,
    groups: new P.Account.Groups(mine.map(id => [groupId(id), preferences(id)])),
    groupLists: new P.Account.GroupLists([[listId, list]]),
    groupListIdList: new P.Id.GroupListIdList([listId]),
    profile: new P.Account.Profile(),
  })
  useAuthStore().requester = requesterOf(1)
  useAccountStore().setAccount(account, null)
  for (const id of known) {
    const group = buildDefaultGroup(me, `Group ${id}`, '', P.Common.Visibility.Public())
    useGroupStore().setGroup(Object.assign(group, { id: groupId(id) }))
  }
  const { root } = await mount(GroupsSection, {}, { pinia, routes })
  const texts = (selector: string) =>
    Array.from(root.querySelectorAll(selector), ({ textContent }) => textContent!.replaceAll(/\s+/g, ' ').trim())
  return [...texts('h2'), ...texts('.profile-preview'), ...texts('.ghost-preview, .blank-page-prompt h1')]
}

test.each([
  ['all groups, the listed ones first', {}, ['Groups (4)', 'Group 4', 'Group 1', 'Group 2', 'Group 3']],
  [
    'favorites and the number of other groups',
    { favorites: [1, 4] },
    ['Groups (4)', 'Group 4', 'Group 1', '+2 Unfavorited Groups'],
  ],
  ['one more group', { favorites: [1, 2, 3] }, ['Groups (4)', 'Group 1', 'Group 2', 'Group 3', '+1 Unfavorited Group']],
  ['loaded groups if no favorite is loaded', { favorites: [1], known: [2, 3] }, ['Groups (2)', 'Group 2', 'Group 3']],
  ['a message if the user has no groups', { mine: [] }, ['Groups (0)', 'No Groups']],
])('shows %s', async (_, given, expected) => expect(await show(given)).toEqual(expected))
