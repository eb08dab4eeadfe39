import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from './account.ts'

const ids = (...all: number[]) => new P.Id.AccountIds(all.map(id => new P.Id.AccountId(id)))

it('who is online shows so, whatever comes first', () => {
  setActivePinia(createPinia())
  const accounts = useAccountStore()
  const online = () => [...accounts.profiles.values()].filter(({ isOnline }) => isOnline).map(({ id }) => id)
  const meet = (id: number) => accounts.setProfile(id, new P.Account.Profile())
  const hear = (id: number, is: boolean) =>
    accounts.applyProfileChange(id, P.Account.ProfileChange.Online(new P.TorvelRuntime.TorvelBool(is)))
  meet(1)
  hear(1, true)
  hear(2, true)
  meet(2)
  meet(3)
  expect(online()).toEqual([1, 2])
  accounts.setOnlyOnline(ids(2, 3))
  expect(online()).toEqual([2, 3])
  hear(3, false)
  meet(3)
  expect(online()).toEqual([2])
})
