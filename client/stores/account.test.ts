import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from './account.ts'

const ids = (...all: number[]) => new P.Id.AccountIds(all.map(id => new P.Id.AccountId(id)))

it('shows who is online, whether the profile or the online status arrives first', () => {
  setActivePinia(createPinia())
  const accounts = useAccountStore()
  const online = () => [...accounts.profiles.values()].filter(({ isOnline }) => isOnline).map(({ id }) => id)
  const addProfile = (id: number) => accounts.setProfile(id, new P.Account.Profile())
  const setOnline = (id: number, is: boolean) =>
    accounts.applyProfileChange(id, P.Account.ProfileChange.Online(new P.TorvelRuntime.TorvelBool(is)))
  addProfile(1)
  setOnline(1, true)
  setOnline(2, true)
  addProfile(2)
  addProfile(3)
  expect(online()).toEqual([1, 2])
  accounts.replaceOnlineAccounts(ids(2, 3))
  expect(online()).toEqual([2, 3])
  setOnline(3, false)
  addProfile(3)
  expect(online()).toEqual([2])
})

it("updates stored profiles from search results, but keeps the user's own picture while it uploads", async () => {
  setActivePinia(createPinia())
  const accounts = useAccountStore()
  const named = (name: string) => new P.Account.Profile({ name: new P.Common.Name(name) })
  const me = accounts.setAccount(new P.Account.Account({ id: new P.Id.AccountId(1), profile: named('Me') }), null)
  accounts.setProfile(2, named('Before'))
  await accounts.getProfile(me.id)!.profilePicture.setPending(new Blob(['new']))

  const found = new P.Account.Profiles()
  for (const [id, name] of [
    [1, 'Me'],
    [2, 'After'],
    [3, 'New'],
  ] as const)
    found.add(new P.Id.AccountId(id), named(name))
  expect(accounts.profilesFromSearch(found).map(({ name }) => name)).toEqual(['Me', 'After', 'New'])
  expect(accounts.getProfile(2)!.name).toBe('After')
  expect(accounts.getProfile(me.id)!.profilePicture.isPending).toBe(true)
})
