/** Part of `npm run bench`: measures how long a page takes to decode and apply the baseline of a large account. */
import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import * as P from '#protocol'
import { buildDefaultGroup } from './model/group/defaultGroup.ts'
import { provideRouter } from './navigation/router.ts'
import { imageLoader } from './requests/imageLoader.ts'
import { useAuthStore } from './session/auth.ts'
import { applyBaseline } from './session/bootEvents.ts'
import { useAccountStore } from './stores/account.ts'
import { useDockStore } from './stores/dock.ts'
import { useGroupStore } from './stores/group.ts'
import { useNotificationStore } from './stores/notification.ts'
import { resetStores } from './stores/resetStores.ts'
import { requesterOf } from './testing.ts'

const PROFILES = 5000
const GROUPS = 200
const MEMBERS = 30
const NOTIFICATIONS = 1000
const ROUNDS = 40

const accountIdOf = (at: number) => new P.Id.AccountId((at % PROFILES) + 1)
const groupIdOf = (at: number) => new P.Id.GroupId((at % GROUPS) + 1)
const MY_ID = accountIdOf(0)
const { Visibility } = P.Common
const now = new P.Torvel.SecondClock(1_790_000_000n)
const uuid = (at: number) => new P.Common.Uuid(`${String(at).padStart(8, '0')}-4a1b-8c2d-9e3f-0123456789ab`)
const list = <T>(length: number, make: (at: number) => T) => Array.from({ length }, (_, at) => make(at))

const profile = (at: number) =>
  new P.Account.Profile({
    cover: uuid(at),
    coverColor: new P.Rgb.Color(new P.Rgb.Red(at % 256), new P.Rgb.Green(90), new P.Rgb.Blue(200)),
    description: new P.Common.Description(`Draws and builds since ${at}, and likes to talk about either.`),
    lastSeen: now,
    links: new P.Common.Links([P.Common.Link.Twitch(new P.Common.Username(`person${at}`))]),
    name: new P.Common.Name(`Person ${at}`),
    picture: uuid(at + 1),
    state: P.Account.AccountState.Active(),
    status: P.Account.Status.Online(),
    visibility: Visibility.Public(),
  })

function group(at: number) {
  const record = buildDefaultGroup(accountIdOf(at), `Group ${at}`, 'Everything about it', Visibility.Public())
  record.id = groupIdOf(at)
  Object.assign(record.profile!, { cover: uuid(at), picture: uuid(at + 1) })
  const member = new P.Group.Member({ created: now, roleId: new P.Id.RoleId(1), state: P.Group.MemberState.Active() })
  for (let more = 1; more < MEMBERS; more++) record.members!.add(accountIdOf(at + more * 7), member)
  return record
}

function notification(at: number) {
  const kind = P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString('Have you seen the new one?'))
  const message = new P.Chat.Message({
    accountId: accountIdOf(at),
    created: now,
    element: new P.Display.Element({ kind }),
    id: new P.Id.MessageId(at + 1),
  })
  const written = new P.Chat.MessageEvent(message.id!, P.Chat.MessageChange.Create(message))
  const change = P.Group.GroupChange.Chat(
    new P.Chat.ChatEvent(new P.Id.ChatId(1), P.Chat.ChatChange.Messages(P.Chat.MessagesChange.Message(written))),
  )
  return new P.Notification.Notification({
    id: new P.Id.NotificationId(at + 1),
    kind: P.Notification.NotificationKind.GroupEvent(new P.Group.GroupEvent({ groupId: groupIdOf(at), change })),
    level: P.Account.NotificationLevel.App(),
  })
}

function baselineFrame() {
  const groups = list(GROUPS, at => [groupIdOf(at), new P.Account.GroupPreferences()] as const)
  const account = new P.Account.Account({ id: MY_ID, groups: new P.Account.Groups(groups), profile: profile(0) })
  const unread = new P.Notification.Notifications(list(NOTIFICATIONS, notification))
  const baseline = new P.Aggregate.Baseline({
    accountMap: new P.Account.AccountMap([[MY_ID, account]]),
    groups: new P.Group.Groups(list(GROUPS, group)),
    online: new P.Id.AccountIds(list(PROFILES / 10, at => accountIdOf(at * 10))),
    profiles: new P.Account.Profiles(list(PROFILES, at => [accountIdOf(at), profile(at)])),
    unreadNotifications: new P.Notification.AccountNotifications([[MY_ID, unread]]),
  })
  const buffer = new P.TorvelRuntime.Buffer()
  baseline.Write(buffer)
  return buffer.toBytes()
}

provideRouter(createRouter({ history: createMemoryHistory(), routes: [] }))
setActivePinia(createPinia())
imageLoader.suspendLoading(true)
const bytes = baselineFrame()

function measure() {
  resetStores()
  useDockStore().$reset()
  imageLoader.queue.length = 0
  useAuthStore().requester = requesterOf(MY_ID.value)
  const start = performance.now()
  const baseline = P.Aggregate.Baseline.Read(new P.TorvelRuntime.Buffer(0, bytes))
  const decoded = performance.now()
  applyBaseline(baseline)
  return { decode: decoded - start, apply: performance.now() - decoded }
}

const first = measure()
const held = [
  useAccountStore().profiles,
  useGroupStore().groups,
  useNotificationStore().notifications.getSubMap(1, true),
]
if (held.map(({ size }) => size).join() !== [PROFILES, GROUPS, NOTIFICATIONS].join())
  throw new Error('The baseline was not applied')

const later = list(ROUNDS, measure)
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!
const row = (decode: number, apply: number) => ({
  'decode ms': Number(decode.toFixed(1)),
  'apply ms': Number(apply.toFixed(1)),
  'together ms': Number((decode + apply).toFixed(1)),
})
console.log(
  `A baseline of ${PROFILES} profiles, ${GROUPS} groups and ${NOTIFICATIONS} notifications: ${bytes.length} bytes`,
)
console.table({
  'the first in a new page': row(first.decode, first.apply),
  [`median of ${ROUNDS} more`]: row(median(later.map(({ decode }) => decode)), median(later.map(({ apply }) => apply))),
})
process.exit()
