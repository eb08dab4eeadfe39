import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { Group } from '#client/model/group/group.ts'
import { GroupProfile } from '#client/model/group/profile.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { requesterOf } from '#client/testing.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { AccountProfileHandler } from './accountProfileHandler.ts'
import { GroupProfileHandler } from './groupProfileHandler.ts'
import type { ProfileHandler } from './profileHandler.ts'

const ME = 1
const person = (id: number, record: ConstructorParameters<typeof P.Account.Profile>[0] = {}) =>
  new AccountProfile(id, new P.Account.Profile({ name: new P.Common.Name('Ann'), ...record }))
const may = (handler: ProfileHandler) =>
  (['canEdit', 'canEditName', 'canMessage', 'canReport', 'canBlock'] as const).filter(flag => handler[flag])

beforeEach(() => {
  setActivePinia(createPinia())
  useAuthStore().requester = requesterOf(ME)
  useAccountStore().profiles.set(ME, person(ME))
})

test('lets users edit themselves, and message, report and block others', () => {
  expect(may(new AccountProfileHandler(person(ME)))).toEqual(['canEdit', 'canEditName'])
  expect(may(new AccountProfileHandler(person(2)))).toEqual(['canMessage', 'canReport', 'canBlock'])
})

test('shows when an account was last online', () => {
  const seen = person(2, { lastSeen: new P.Torvel.SecondClock(1_800_000_000n) })
  const stranger = person(3)
  const facts = (profile: AccountProfile) => {
    const [{ value, valueModifier }] = new AccountProfileHandler(profile).statistics as [{ value: string } & any]
    return [value, valueModifier]
  }
  expect(facts(seen)).toEqual([expect.stringContaining('2027'), undefined])
  seen.setIsOnline(true)
  stranger.setIsOnline(true)
  expect([facts(seen), facts(stranger)]).toEqual([
    ['Now', 'success'],
    ['', 'success'],
  ])
})

test('lets members with the permission edit a group, once it has loaded', () => {
  const id = new P.Id.GroupId(7)
  const profile = new P.Group.Profile({ name: new P.Common.Name('Chess'), visibility: P.Common.Visibility.Public() })
  const handler = new GroupProfileHandler(new GroupProfile(id, profile))
  expect([may(handler), handler.statistics]).toEqual([
    ['canReport'],
    [{ type: 'text', label: 'Visibility', value: 'Public' }],
  ])
  const group = new Group(new P.Group.Group({ id, profile }) as never)
  group.members.queryRole = accountId => accountId === ME
  useGroupStore().groups.set(7, group)
  expect(may(handler)).toEqual(['canEdit', 'canEditName', 'canReport'])
})

test('shows colors at once, sends only the last one, and ignores updates with earlier ones', async () => {
  vi.useFakeTimers()
  const sent = vi.fn()
  useAccountStore().updateProfile = sent
  const handler = new AccountProfileHandler(useAccountStore().getProfile(ME)!)
  const color = (red: number) => new P.Rgb.Color(new P.Rgb.Red(red), new P.Rgb.Green(0), new P.Rgb.Blue(0))
  for (const red of [10, 20, 30]) {
    // Interval at which the color picker emits while it's dragged.
    await vi.advanceTimersByTimeAsync(300)
    handler.changeAccentColor(color(red))
  }
  handler.profile.applyChange(P.Account.ProfileChange.CoverColor(color(5)))
  expect([handler.profile.accentColor.asRGB(), sent.mock.calls.length]).toEqual(['rgb(30, 0, 0)', 0])
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect(sent.mock.calls.map(([change]) => change.value.red.value)).toEqual([30])
})
