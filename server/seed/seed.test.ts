import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { digestOf, Person, startTestServer, type TestServer } from '../testing.ts'
import { PASSWORD, people } from './story/people.ts'

const STANDARD_SETS = [2, 5, 6, 7, 8, 9, 4, 3, 10]

let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ empty: false })
})
afterAll(() => server.close())

const signIn = async (name: string) =>
  Person.signIn(await server.connect(), `${name}@mirevo.test`, P.Account.SignInKind.Password(digestOf(PASSWORD)))

const listed = (ids: Iterable<P.Data.ValueId>) =>
  new P.Auth.CreatableRequest({ boundary: P.Data.Boundary.Random(new P.Data.ValueIdList(ids)) })

test('lets every account sign in and gives it friends, groups and profiles', async () => {
  for (const name of Object.keys(people)) {
    const { baseline } = await signIn(name)
    const [account] = baseline.accountMap!.values()
    expect([account!.friends!.size, baseline.groups!.values.length, baseline.profiles!.size]).not.toContain(0)
    expect(baseline.features!.values.map(({ id }) => id!.value)).toContain(7)
  }
})

test('sets the last visit of each account after its messages', () => {
  const { accounts, messages } = server.data
  const absent = [...messages.range()].filter(
    ([, { accountId, created }]) => accounts.get(accountId!.value)!.profile!.lastSeen!.value < created!.value,
  )
  expect(absent).toEqual([])
})

test('shows the developer page to Mira', async () => {
  const settings = await (await fetch(`${server.address}/settings.json`)).json()
  expect(settings.debugAccountIds).toEqual([(await signIn('mira')).accountId.value])
})

test('returns all emojis of each standard set, with the fields that clients need', async () => {
  const mira = await signIn('mira')
  const sets = await mira.call('ReactionGetReactables', listed(STANDARD_SETS.map(id => new P.Data.ValueId(id))))
  expect(sets.values.map(({ id }) => id!.value)).toEqual(STANDARD_SETS)
  for (const { emojiIds } of sets.values) {
    const emojis = (await mira.call('EmojiGetEmojis', listed(emojiIds!))).values
    expect(emojis).toHaveLength(emojiIds!.size)
    expect(emojis.every(({ id, creator, kind }) => id && creator && kind)).toBe(true)
  }
})
