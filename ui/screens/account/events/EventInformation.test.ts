import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAuthStore } from '#client/session/auth.ts'
import { releaseQueue } from '#client/stores/afterInitialization.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { requesterOf } from '#client/testing.ts'
import { mount } from '#ui/testing.ts'
import EventInformation from './EventInformation.vue'

const { Account, Group } = P.Aggregate.BootEvent
const [ME, GROUP] = [new P.Id.AccountId(1), new P.Id.GroupId(7)]
const name = new P.Common.Name('Garden')
const role = new P.Id.RoleId(3)
const roleDescription = P.Group.RoleChange.Description(new P.Common.Description('Leads'))
const roleChange = P.Group.GroupChange.Role(new P.Group.RoleEvent(role, roleDescription))
const groupAddition = P.Account.GroupsChange.Insert(new P.Account.GroupPreferences())
const accountChange = P.Account.AccountChange.Groups(new P.Account.GroupsEvent(GROUP, groupAddition))

const component = { render: () => null }
const routes = [
  { path: '/', component },
  { path: '/groups', name: 'group:groups', component },
  { path: '/groups/:group/roles/:role', name: 'group:role', component },
]

test.each([
  [
    Group(new P.Group.GroupEvent({ groupId: GROUP, change: roleChange })),
    'An unknown role in Garden had its description changed.',
    'The "Guide" role in Garden had its description changed.',
  ],
  [
    Account(new P.Account.AccountEvent({ accountId: ME, change: accountChange })),
    'You have been added to Garden.',
    'You have been invited to Garden.',
  ],
])('updates the text when the group loads, and keeps it when the group is removed', async (event, before, after) => {
  const pinia = createPinia()
  setActivePinia(pinia)
  useAuthStore().requester = requesterOf(1)
  useAccountStore().setAccount(new P.Account.Account({ id: ME }), null)
  const groups = useGroupStore()
  const members = new P.Group.Members([[ME, new P.Group.Member({ state: P.Group.MemberState.Invited() })]])
  const roles = new P.Group.Roles([[role, new P.Group.Role({ name: new P.Common.Name('Guide') })]])
  const profile = new P.Group.Profile({ name })
  const addGroup = () => groups.setGroup(new P.Group.Group({ id: GROUP, profile, members, roles }))
  // Removes the group, but not its profile, which has the name.
  const removeGroup = () => groups.groups.delete(GROUP.value)
  addGroup()
  removeGroup()

  const { root } = await mount(EventInformation, { event }, { pinia, routes })
  const waitForText = (text: string) => vi.waitFor(() => expect(root.textContent).toContain(text))
  await waitForText(before)
  addGroup()
  await waitForText(after)
  removeGroup()
  await new Promise(resolve => setTimeout(resolve, 50))
  await waitForText(after)
})

test('updates the text when the user switches to another profile', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  useAuthStore().requester = requesterOf(1)
  const accounts = useAccountStore()
  for (const [id, name] of Object.entries({ 1: 'Ada', 2: 'Studio' })) {
    const profile = new P.Account.Profile({ name: new P.Common.Name(name) })
    accounts.setAccount(new P.Account.Account({ id: new P.Id.AccountId(Number(id)), profile }), null)
  }
  const change = P.Account.ProfileChange.Visibility(P.Common.Visibility.Private())
  const event = P.Aggregate.BootEvent.Profile(new P.Account.ProfileEvent({ accountId: ME, change }))
  const { root } = await mount(EventInformation, { event }, { pinia, routes })
  await vi.waitFor(() => expect(root.textContent).toContain('Your profile is now private.'))
  releaseQueue()
  accounts.selectProfile({ accountId: 2 })
  await vi.waitFor(() => expect(root.textContent).toContain('Ada is now private.'))
})
